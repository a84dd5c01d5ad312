import { table, type ValueOf } from "./table";

export const PAGES_TYPES = table({ USER: "user", SYSTEM: "system", PRESET: "preset" });
type PageType = ValueOf<typeof PAGES_TYPES>;

/** The field of a page document that holds its type, for the kinds of pages that have one. */
export const PAGE_TYPE_CONFIG: Readonly<Record<PageType, Readonly<{ typeField?: string }>>> = table({
  user: {},
  system: { typeField: "systemPageType" },
  preset: { typeField: "presetPageType" },
});

/** Tabs of the administrators' list of pages. */
export const PAGES_TABS = table({ ALL: "all", USER: "user", SYSTEM: "system" });
