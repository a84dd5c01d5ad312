export { default } from "korvessa-ui/components/shared/tables/table-row/table-row";
