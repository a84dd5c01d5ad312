import {
  hasAttachmentsFromText,
  hasContentFromTextWithAttachments,
} from "korvessa-utilities/common/attachments";
import { type OneField, type OptionalIn, Schema } from "korvessa-schema/schema";

type Options = Readonly<{ allowBlank?: boolean; optional?: boolean }>;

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
      custom: ({ value }) => (allowBlank || hasContent(value) ? undefined : "required"),
    },
  });
}
