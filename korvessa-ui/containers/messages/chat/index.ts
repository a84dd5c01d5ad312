export { ChatMessages } from "korvessa-ui/containers/messages/chat/chat";
