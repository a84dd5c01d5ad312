export { default as email } from "korvessa-ui/components/forms/helpers/validators/email";
export { default as slugValidator } from "korvessa-ui/components/forms/helpers/validators/slug";
export { default as labelValidator } from "korvessa-ui/components/forms/helpers/validators/label";
