export { default } from "korvessa-ui/components/shared/tables/selectable/selectable";
