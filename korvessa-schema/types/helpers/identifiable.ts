/*
 * Makes a schema with one field, for an id or a list of ids. A list takes two definitions: the
 * array itself and, under a name such as "rolesIds.$", its items.
 */
import { Id, type OneField, type OptionalIn, Schema } from "korvessa-platform/schema/schema";

type Options = Readonly<{ optional?: boolean; multiple?: boolean }>;
type Ids<Given> = Given extends { readonly multiple: true } ? string[] : string;

/** A field that holds a document's id, or a list of them with `multiple`. */
export default function identifiable<const Name extends string = "_id", const Given extends Options = {}>(
  fieldName?: Name,
  options?: Given,
): Schema<OneField<Name, Ids<Given>, OptionalIn<Given>>>;
export default function identifiable(
  fieldName = "_id",
  { optional = false, multiple = false }: Options = {},
): Schema<object> {
  if (!multiple) return new Schema({ [fieldName]: { ...Id, optional } });
  // Here optional concerns the array, not its items.
  return new Schema({ [fieldName]: { type: Array, optional }, [`${fieldName}.$`]: Id });
}
