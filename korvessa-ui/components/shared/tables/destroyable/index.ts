export { default } from "korvessa-ui/components/shared/tables/destroyable/destroyable";
