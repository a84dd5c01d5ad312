/** Layouts hold the sections of a page as a group holds its widgets. */
export { default } from "korvessa-schema/models/widget-configs/group";
