/** What is drawn of messages, each piece for itself: the page-wide sheet needs only the form. */
export { attachments, attachmentsGlobal } from "korvessa-styles/styles/shared/attachments";
export { messageIndex } from "korvessa-styles/styles/shared/message-index";
export { messageList, messageListPhone, messageListTablet } from "korvessa-styles/styles/shared/message-list";
export { newMessage, newMessageModal } from "korvessa-styles/styles/shared/new-message";
