export { default } from "korvessa-collections/collections/communication/create-system-campaign";
