export { Carousel as default } from "korvessa-vendor/antd";
