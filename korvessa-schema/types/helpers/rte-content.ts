import {
  hasAttachmentsFromText,
  hasContentFromTextWithAttachments,
} from "korvessa-utilities/common/attachments";
import { type OneField, type OptionalIn, Schema } from "korvessa-platform/schema/schema";

type Options = Readonly<{ allowBlank?: boolean; optional?: boolean }>;

/** In characters. What somebody writes goes to all who read along, and is searched for links and pictures. */
const LONGEST = 100_000;

/** Rich text, stored as HTML. An empty paragraph is no content; an image alone is. */
export function rteContent<const Name extends string, const Given extends Options = {}>(
  fieldName: Name,
  options?: Given,
): Schema<OneField<Name, string, OptionalIn<Given>>>;
export function rteContent(
  fieldName: string,
  { allowBlank = false, optional = false }: Options = {},
): Schema<object> {
  const hasContent = (value: unknown): boolean =>
    typeof value !== "string" || hasContentFromTextWithAttachments(value) || hasAttachmentsFromText(value);
  return new Schema({
    [fieldName]: {
      type: String,
      optional,
      max: LONGEST,
      custom: ({ value }) => (allowBlank || hasContent(value) ? undefined : "required"),
    },
  });
}
