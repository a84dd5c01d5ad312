/*
 * Builds the schema of an optional description and, through `normalizedName`, an optional name of
 * at most 300 characters, a limit that its normalized copy shares; the caller may choose the
 * name's field.
 */
import { schema, type Schema } from "korvessa-platform/schema/schema";
import { type Named, normalizedName } from "./normalized-name";

type Essentials<Name extends string> = { description?: string | undefined } & Named<Name, { optional: true }>;

/** What an organisation has in common with its profile in each community. */
export default function essentials<const Name extends string = "name">(
  fieldName?: Name,
): Schema<Essentials<Name>>;
export default function essentials(fieldName = "name"): Schema<object> {
  return schema({ description: { type: String, optional: true, label: "Description" } }).extend(
    normalizedName({ fieldName, props: { optional: true, max: 300 } }),
  );
}
