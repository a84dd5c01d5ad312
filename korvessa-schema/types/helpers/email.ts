import { type OneField, type OptionalIn, Schema } from "korvessa-platform/schema/schema";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

type Options = Readonly<{ optional?: boolean | undefined }>;

/** An address, kept in lower case. It may be absent unless the options say otherwise. */
export default function email<const Name extends string = "email", const Given extends Options = {}>(
  fieldName?: Name,
  options?: Given,
): Schema<OneField<Name, string, OptionalIn<Given, true>>>;
export default function email(fieldName = "email", { optional = true }: Options = {}): Schema<object> {
  return new Schema({
    [fieldName]: {
      type: String,
      regEx: RegEx.Email,
      optional,
      autoValue: ({ value }) => (typeof value === "string" ? value.toLowerCase() : undefined),
    },
  });
}
