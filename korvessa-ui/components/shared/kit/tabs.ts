export { Tabs as default } from "korvessa-vendor/antd";
