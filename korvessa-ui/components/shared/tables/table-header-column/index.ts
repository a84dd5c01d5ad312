export { TableHeaderColumn as default } from "korvessa-ui/components/shared/tables/table-header-column/table-header-column";
