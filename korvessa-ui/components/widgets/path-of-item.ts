import { createRoutableItem } from "korvessa-collections/models/routable-item";
import { isFields } from "korvessa-platform/ejson";
import { memberOf } from "korvessa-utilities/common/operation";

/** Where an item of a widget's list leads; the field holds its route. */
export function pathOfItem(item: unknown, field: string): string | undefined {
  const route = memberOf(item, field);
  return isFields(route) ? createRoutableItem(route).getPath() : undefined;
}
