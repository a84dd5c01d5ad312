export { Checkbox as default } from "korvessa-vendor/antd";
