export { default as GenericListWidget } from "korvessa-ui/components/widgets/generic-list/generic-list";
