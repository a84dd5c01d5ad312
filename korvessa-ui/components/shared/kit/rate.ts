export { Rate as default } from "korvessa-vendor/antd";
