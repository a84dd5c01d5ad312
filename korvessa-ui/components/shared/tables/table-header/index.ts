export { default } from "korvessa-ui/components/shared/tables/table-header/table-header";
