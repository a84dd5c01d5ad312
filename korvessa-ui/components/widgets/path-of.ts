import { createRoutableItem } from "korvessa-collections/models/routable-item";
import type { Route } from "korvessa-collections/models/routable-item";

/** Where an item of a widget's list leads. */
export const pathOf = (route: Route | undefined): string | undefined =>
  route && createRoutableItem(route).getPath();
