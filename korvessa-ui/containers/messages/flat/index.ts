export { FlatMessages } from "korvessa-ui/containers/messages/flat/flat";
