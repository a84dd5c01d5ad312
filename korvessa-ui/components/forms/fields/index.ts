// All fields of the form kit. What they need of the component kit comes with the first one on a page.
export { default as AdvancedRadioGroup } from "korvessa-ui/components/forms/fields/advanced-radio-group";
export { default as AdvancedSelect } from "korvessa-ui/components/forms/fields/advanced-select";
export { default as BooleanField } from "korvessa-ui/components/forms/fields/boolean";
export { default as Button } from "korvessa-ui/components/forms/fields/button";
export { default as Code } from "korvessa-ui/components/forms/fields/code";
export { default as Date } from "korvessa-ui/components/forms/fields/date";
export { default as DropdownButton } from "korvessa-ui/components/forms/fields/dropdown-button";
export { default as Email } from "korvessa-ui/components/forms/fields/email";
export { default as IconPicker } from "korvessa-ui/components/forms/fields/icon-picker";
export { default as NumberField } from "korvessa-ui/components/forms/fields/number";
export { default as Password } from "korvessa-ui/components/forms/fields/password";
export { default as Radio } from "korvessa-ui/components/forms/fields/radio";
export { default as RadioGroup } from "korvessa-ui/components/forms/fields/radio-group";
export { default as Size } from "korvessa-ui/components/forms/fields/size";
export { default as Text } from "korvessa-ui/components/forms/fields/text";
export { default as TextArea } from "korvessa-ui/components/forms/fields/text-area";
