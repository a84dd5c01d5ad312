// How each type of attribute is shown. The names are the types.
export { Boolean } from "korvessa-ui/components/shared/attributes/components/boolean";
export { Number } from "korvessa-ui/components/shared/attributes/components/number";
export { String } from "korvessa-ui/components/shared/attributes/components/string";
export { PhoneNumber } from "korvessa-ui/components/shared/attributes/components/phone-number";
export { HTMLComponent as RichText } from "korvessa-ui/components/shared/attributes/components/html";
export { Labels } from "korvessa-ui/components/shared/attributes/components/labels";
export { Links } from "korvessa-ui/components/shared/attributes/components/links";
export { Rating } from "korvessa-ui/components/shared/attributes/components/rating";
