export { Popover as default } from "korvessa-vendor/antd";
