import { table, valuesOf } from "korvessa-utilities/constants/table";

/** Whether a list grows as its reader scrolls, or shows one page in the place of the other. */
export const PAGINABLE_MODE = table({ INFINITE: "infinite", FINITE: "finite" });

/** The parts of a list that the manager knows. */
export const COMPONENT_TYPES = table({
  LIST: "list",
  HEADING: "heading",
  GROUP: "group",
  ITEM: "item",
  LOADER_TOP: "loader-top",
  LOADER_BOTTOM: "loader-bottom",
});
export const COMPONENT_TYPES_VALUES = valuesOf(COMPONENT_TYPES);

export const DIRECTION_TYPES = table({ TOP: "top", BOTTOM: "bottom" });
export const DIRECTION_TYPES_VALUES = valuesOf(DIRECTION_TYPES);
export type Direction = (typeof DIRECTION_TYPES_VALUES)[number];

/** How long a list rests before its place is kept, in milliseconds. */
export const SCROLL_DELAY = 500;
