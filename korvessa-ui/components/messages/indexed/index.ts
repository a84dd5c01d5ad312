export { IndexedMessages } from "korvessa-ui/components/messages/indexed/indexed";
