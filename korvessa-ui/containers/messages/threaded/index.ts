export { ThreadedMessages } from "korvessa-ui/containers/messages/threaded/threaded";
