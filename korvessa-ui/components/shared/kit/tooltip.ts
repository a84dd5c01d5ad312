export { Tooltip as default } from "korvessa-vendor/antd";
