/*
 * Leads the bare inbox, a message and a new message to one page.
 */
import { page } from "imports/routes/page";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

export const privateMessages = ["", "/:messageId", "/new-message/:recipientId"].map((rest) =>
  page(`${APP_PATHS.INBOX}${rest}`, "MESSAGES_PRIVATE"),
);
