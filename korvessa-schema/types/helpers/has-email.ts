/*
 * Describes one email entry and a list of such entries, at the top of a document or inside a named
 * object. The list is filled from the single entry, so giving email is enough. The types above the
 * function follow the same two options as the code.
 */
import { type Definition, schema, Schema } from "korvessa-platform/schema/schema";
import email from "./email";

type Options = Readonly<{ scope?: string; optional?: boolean }>;
type Entry<Optional> = [Optional] extends [false]
  ? { verified?: boolean | undefined; address: string }
  : { verified?: boolean | undefined; address?: string | undefined };
type Emails<Given> = Given extends { readonly optional: infer Optional }
  ? { emails?: Entry<Optional>[] | undefined; email?: Entry<Optional> | undefined }
  : { emails?: Entry<true>[] | undefined; email?: Entry<true> | undefined };
type Scoped<Given> = Given extends { readonly scope: infer Scope extends string }
  ? { [Name in Scope]?: Emails<Given> | undefined }
  : Emails<Given>;

/** The addresses of a user, at the top of the document or inside the object `scope`. */
export default function hasEmail<const Given extends Options = {}>(options?: Given): Schema<Scoped<Given>>;
export default function hasEmail({ scope, optional }: Options = {}): Schema<object> {
  // An optional left undefined lets email apply its own default, which is true.
  const entry = schema({ verified: { type: Boolean, optional: true } }).extend(
    email("address", { optional }),
  );
  const prefix = scope === undefined ? "" : `${scope}.`;
  const fields: Definition = {
    [`${prefix}emails`]: {
      type: Array,
      optional: true,
      // The lookup is relative to the list's own level, so it works with and without a scope.
      autoValue({ sibling }) {
        const { value } = sibling("email");
        return value ? [value] : undefined;
      },
    },
    [`${prefix}emails.$`]: entry,
    [`${prefix}email`]: { type: entry, optional: true },
  };
  // Dotted names such as "profile.emails" need their parent declared as an object too.
  return new Schema(scope === undefined ? fields : { [scope]: { type: Object, optional: true }, ...fields });
}
