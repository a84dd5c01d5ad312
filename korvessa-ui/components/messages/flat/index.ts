export { FlatMessages } from "korvessa-ui/components/messages/flat/flat";
