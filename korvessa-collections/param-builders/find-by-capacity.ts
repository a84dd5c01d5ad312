import { type OneField, type Schema, schema } from "korvessa-schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

function capacitySchema<const Key extends string>(key: Key): Schema<OneField<Key, number, true>>;
function capacitySchema(key: string): Schema<object> {
  return schema({ [key]: { type: Number, optional: true } });
}

/** Records with at least this capacity, and those without any limit. */
export const findByCapacity = <const Key extends string = "capacity">({
  key,
  matchExactValue = false,
}: Readonly<{ key: Key; matchExactValue?: boolean }>) =>
  paramBuilder(capacitySchema(key), ({ [key]: capacity }) => {
    if (!capacity) return {};
    return { [key]: matchExactValue ? capacity : { $not: { $lt: capacity } } };
  });
