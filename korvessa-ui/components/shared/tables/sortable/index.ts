export { default } from "korvessa-ui/components/shared/tables/sortable/sortable";
