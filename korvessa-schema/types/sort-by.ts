/*
 * Builds the schema of a sort order: a list of entries with a virtual text field beside it, or a
 * single entry when `many` is false. A text in the virtual field reaches the list through the
 * list's automatic value, which turns it into one entry.
 */
import {
  type FieldContext,
  type OneField,
  type OptionalIn,
  schema,
  Schema,
} from "korvessa-platform/schema/schema";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";

type Options = Readonly<{ optional?: boolean; many?: boolean; fieldName?: string }>;
type Entry = { field: string; order?: number | undefined };
type NameIn<Given> = Given extends { readonly fieldName: infer Name extends string } ? Name : "sortBy";
type SortBy<Given> = Given extends { readonly many: false }
  ? OneField<NameIn<Given>, Entry, OptionalIn<Given, true>>
  : OneField<NameIn<Given>, Entry[], OptionalIn<Given, true>> & OneField<`_${NameIn<Given>}`, string, true>;

const entry = schema({
  field: String,
  order: { type: Number, optional: true, defaultValue: SORT_ORDER.DESCENDING },
});

/** The order of a list. Forms may give it as a text: "name:1", or "name" for descending. */
export default function sortBy<const Given extends Options = {}>(options?: Given): Schema<SortBy<Given>>;
export default function sortBy({
  optional = true,
  many = true,
  fieldName = "sortBy",
}: Options = {}): Schema<object> {
  if (!many) return new Schema({ [fieldName]: { type: entry, optional } });
  const fromText = ({ sibling }: FieldContext): Entry[] | undefined => {
    const { value } = sibling(`_${fieldName}`);
    if (typeof value !== "string") return undefined;
    // What follows a second colon is dropped: "name:1:x" gives the field "name" and the order 1.
    const [field = "", order = String(SORT_ORDER.DESCENDING)] = value.split(":");
    return [{ field, order: Number.parseInt(order, 10) }];
  };
  // The text field is declared after the list because a virtual value is seen by the automatic
  // values of fields before it.
  return new Schema({
    [fieldName]: { type: Array, optional, autoValue: fromText },
    [`_${fieldName}`]: { type: String, optional: true, virtual: true },
    [`${fieldName}.$`]: { type: entry, optional },
  });
}
