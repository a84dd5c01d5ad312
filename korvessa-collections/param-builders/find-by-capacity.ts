import { type OneField, schema } from "korvessa-platform/schema/schema";
import { type ParamBuilder, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

type Settings<Key> = Readonly<{ key?: Key; matchExactValue?: boolean }>;

/** Records with at least the capacity that the terms have under the key, and those without any limit. */
export function findByCapacity<const Key extends string = "capacity">(
  settings?: Settings<Key>,
): ParamBuilder<OneField<Key, number, true>>;
export function findByCapacity({
  key = "capacity",
  matchExactValue = false,
}: Settings<string> = {}): ParamBuilder {
  return paramBuilder(schema({ [key]: { type: Number, optional: true } }), ({ [key]: capacity }) => {
    if (!capacity) return {};
    return { [key]: matchExactValue ? capacity : { $not: { $lt: capacity } } };
  });
}
