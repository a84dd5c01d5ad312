import { type FieldOptions, type OneField, type OptionalIn, Schema } from "korvessa-platform/schema/schema";
import { camelCase } from "korvessa-vendor/lodash";

export type Named<Name extends string, Props> = OneField<Name, string, OptionalIn<Props>> &
  OneField<`normalized${Capitalize<Name>}`, string, true>;

/** A name, and beside it the copy in lower case by which it is found and sorted. Its collection keeps the copy. */
export function normalizedName<const Name extends string = "name", const Props extends FieldOptions = {}>(
  options?: Readonly<{ fieldName?: Name; props?: Props }>,
): Schema<Named<Name, Props>>;
export function normalizedName({
  fieldName = "name",
  props = {},
}: Readonly<{ fieldName?: string; props?: FieldOptions }> = {}): Schema<object> {
  const normalized = camelCase(`normalized ${fieldName}`);
  return new Schema({
    [fieldName]: { type: String, ...props },
    [normalized]: { type: String, label: normalized, ...props, optional: true },
  });
}
