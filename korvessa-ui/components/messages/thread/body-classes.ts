import {
  hasAttachmentsFromText,
  hasContentFromTextWithAttachments,
} from "korvessa-utilities/common/attachments";
import { clsx } from "korvessa-vendor/clsx";

type Text = string | null | undefined;

/** Says of what a message consists, for the sheets. */
export const bodyClasses = (body: Text, ...more: readonly string[]): string =>
  clsx("message", more, {
    "no-body": !hasContentFromTextWithAttachments(body),
    "no-attachment": !hasAttachmentsFromText(body),
  });
