export { Button as default } from "korvessa-ui/components/forms/fields/button/button";
