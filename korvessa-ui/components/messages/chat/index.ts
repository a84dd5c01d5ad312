export { ChatMessages } from "korvessa-ui/components/messages/chat/chat";
