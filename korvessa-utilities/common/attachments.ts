import { readHtmlText } from "korvessa-utilities/common/html-text";
import { table, valuesOf } from "korvessa-utilities/constants/table";
import { parseHtml } from "korvessa-vendor/html-parser";

export const ATTACHMENT_IMAGE = "image";

/** The element by which the HTML of a message holds each type of attachment. */
export const attachmentTags = table({ [ATTACHMENT_IMAGE]: "img" });

type AttachmentType = keyof typeof attachmentTags;
export type AttachmentsConfig = Readonly<Partial<Record<AttachmentType, { showImageControl: boolean }>>>;
export type Attachment = Readonly<{ id: string | null; type: AttachmentType; src: string | null }>;

/** The types of attachments that messages take when nobody says otherwise. */
export const attachmentsConfig: AttachmentsConfig = table({
  [ATTACHMENT_IMAGE]: { showImageControl: false },
});

const TYPES: readonly AttachmentType[] = [ATTACHMENT_IMAGE];
const ANY_TAG = valuesOf(attachmentTags).join();

type Feed = Readonly<{
  feed?: string | null;
  config?: AttachmentsConfig;
  parsedFeed?: ParentNode | undefined;
}>;

/** The attachments in the HTML of a message; whoever has parsed it already hands that in too. */
export function parseAttachments({ feed, config = attachmentsConfig, parsedFeed }: Feed): Attachment[] {
  if (!feed) return [];
  const html = parsedFeed ?? parseHtml(feed);
  return TYPES.filter((type) => config[type]).flatMap((type) =>
    [...html.querySelectorAll(attachmentTags[type])].map((element) => ({
      id: element.getAttribute("id"),
      type,
      src: element.getAttribute("src"),
    })),
  );
}

export const hasAttachmentsFromText = (html: string | null | undefined): boolean =>
  html?.includes("<") === true && parseHtml(html).querySelector(ANY_TAG) !== null;

/** Whether something is left to read when the attachments are taken out. An empty paragraph is nothing. */
export function hasContentFromTextWithAttachments(html: string | null | undefined): boolean {
  if (!html) return false;
  // Nearly every message has text, and that is seen without building a tree.
  if (readHtmlText(html, () => "").trim() !== "") return true;
  const { body } = parseHtml(html);
  for (const attachment of body.querySelectorAll(ANY_TAG)) attachment.remove();
  return body.children.length > 1 || body.textContent.trim() !== "";
}
