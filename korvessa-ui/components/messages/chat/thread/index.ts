export { Thread } from "korvessa-ui/components/messages/chat/thread/thread";
