export { Thread } from "korvessa-ui/components/messages/flat/thread/thread";
