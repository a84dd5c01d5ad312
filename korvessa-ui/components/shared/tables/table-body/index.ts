export { default } from "korvessa-ui/components/shared/tables/table-body/table-body";
