export { Steps as default } from "korvessa-vendor/antd";
