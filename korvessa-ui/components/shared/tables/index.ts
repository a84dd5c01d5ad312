// The pieces of lists and tables, and what gives a list its state.
export { default as destroyableTable } from "korvessa-ui/components/shared/tables/destroyable";
export { default as searchableTable } from "korvessa-ui/components/shared/tables/searchable";
export { default as selectableTable } from "korvessa-ui/components/shared/tables/selectable";
export { default as sortableTable } from "korvessa-ui/components/shared/tables/sortable";
export { default as Table } from "korvessa-ui/components/shared/tables/table";
export { default as TableBody } from "korvessa-ui/components/shared/tables/table-body";
export { default as TableFooter } from "korvessa-ui/components/shared/tables/table-footer";
export { default as TableHeader } from "korvessa-ui/components/shared/tables/table-header";
export { default as TableHeaderColumn } from "korvessa-ui/components/shared/tables/table-header-column";
export { default as TableRow } from "korvessa-ui/components/shared/tables/table-row";
export { default as TableRowColumn } from "korvessa-ui/components/shared/tables/table-row-column";
