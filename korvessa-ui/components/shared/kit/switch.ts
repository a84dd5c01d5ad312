export { Switch as default } from "korvessa-vendor/antd";
