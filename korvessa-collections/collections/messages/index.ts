export { MessagesCollection as default } from "korvessa-collections/collections/messages/messages/messages";
