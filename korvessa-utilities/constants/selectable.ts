import { table } from "./table";

/** Which records a selection means: all in scope but the excluded ones, or just the listed ones. */
export const SELECTABLE_MODES = table({ TOTAL: "total", PARTIAL: "partial" });

export const SELECTABLE_SELECTIONS = table({ ALL: "all", NONE: "none" });

/** The mode after choosing all or none. */
export const SELECTABLE_MODE_SELECT_MAPPING = table({
  [SELECTABLE_SELECTIONS.ALL]: SELECTABLE_MODES.TOTAL,
  [SELECTABLE_SELECTIONS.NONE]: SELECTABLE_MODES.PARTIAL,
});

/** The mode after taking that choice back. */
export const SELECTABLE_MODE_UNSELECT_MAPPING = table({
  [SELECTABLE_SELECTIONS.ALL]: SELECTABLE_MODES.PARTIAL,
  [SELECTABLE_SELECTIONS.NONE]: SELECTABLE_MODES.TOTAL,
});
