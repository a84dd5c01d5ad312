export { ThreadedMessages } from "korvessa-ui/components/messages/threaded/threaded";
