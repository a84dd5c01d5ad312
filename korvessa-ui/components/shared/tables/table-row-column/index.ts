export { default } from "korvessa-ui/components/shared/tables/table-row-column/table-row-column";
