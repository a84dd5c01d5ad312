export { default } from "korvessa-collections/collections/communication/create-user-campaign";
