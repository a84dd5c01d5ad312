export { Badge as default } from "korvessa-vendor/antd";
