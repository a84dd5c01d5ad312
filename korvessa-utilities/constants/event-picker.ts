/*
 * Pairs the value of each event picker view with its display name.
 */
import { table } from "./table";

export const VIEW_TYPE = table({
  LIST: { value: "list", name: "List" },
  BANNER: { value: "banner", name: "Banner" },
});
