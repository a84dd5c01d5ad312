/** A row of groups, each of which is a column. */
export { default } from "korvessa-schema/models/widget-configs/group";
