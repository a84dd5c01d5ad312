// How each type of attribute is edited. The names are the types.
export { default as RichText } from "korvessa-ui/components/shared/attributes/fields/rich-text-editor";
export { Labels } from "korvessa-ui/components/shared/attributes/fields/labels";
export { default as Links } from "korvessa-ui/components/shared/attributes/fields/links";
export { default as Number } from "korvessa-ui/components/shared/attributes/fields/number";
export { default as String } from "korvessa-ui/components/shared/attributes/fields/string";
export { default as PhoneNumber } from "korvessa-ui/components/shared/attributes/fields/string";
export { Rating } from "korvessa-ui/components/shared/attributes/fields/rating";
export { default as Boolean } from "korvessa-ui/components/shared/attributes/fields/boolean";
