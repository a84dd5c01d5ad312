export {
  MessagesCollection as default,
  MessagesCollection,
  MessagesSearch,
} from "korvessa-collections/collections/messages/messages/messages";
