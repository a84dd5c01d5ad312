/*
 * Shows the start of a message as plain text; markup goes first, so that it does not use up the
 * limit.
 */
import { trim } from "korvessa-utilities/common/string";
import { stripHtml } from "korvessa-utilities/common/html-text";

type Props = Readonly<{
  className?: string | undefined;
  message?: Readonly<{ body?: string | null | undefined }> | undefined;
  bodyLimit?: number | undefined;
}>;

/**
 * Gives a missing message an undefined body, and so an empty paragraph.
 */
const NOTHING = {};

/** The beginning of a message without its markup. */
export const Message = ({ className, message = NOTHING, bodyLimit = 110 }: Props) => (
  <p className={className}>{trim(stripHtml(message.body ?? ""), { limit: bodyLimit })}</p>
);
