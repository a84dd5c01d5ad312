export { default } from "korvessa-collections/collections/messages/messages/messages";
