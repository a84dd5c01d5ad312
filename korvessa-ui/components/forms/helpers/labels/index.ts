export { default as formValueName } from "korvessa-ui/components/forms/helpers/labels/form-value-name";
export { default as toFormValues } from "korvessa-ui/components/forms/helpers/labels/to-form-values";
