export { default } from "korvessa-ui/components/forms/fields/image-picker/image-picker";
