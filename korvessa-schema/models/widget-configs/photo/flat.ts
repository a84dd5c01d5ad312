export { default } from "korvessa-schema/models/widget-configs/photo";
