export { default as Labels } from "korvessa-ui/components/shared/attributes/fields/labels/labels";
