export { default } from "korvessa-ui/composers/redux-table/redux-table";
