export { default } from "korvessa-ui/components/forms/fields/file-picker/file-picker";
