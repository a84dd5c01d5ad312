export { IndexedMessages } from "korvessa-ui/containers/messages/indexed/indexed";
