import { table } from "./table";

/** The labels of the people label set "Ribbons". */
export const RIBBONS_NAMES = table({
  SPEAKER: "Speaker",
  EXHIBITOR: "Exhibitor",
  SPONSOR: "Sponsor",
  STAFF: "Staff",
  PRESS: "Press",
  FIRST_TIMER: "First Timer",
});

/** Colours of the default labels, by name. */
export const LABELS_COLORS: Readonly<Record<string, string>> = table({
  [RIBBONS_NAMES.SPEAKER]: "#1877E2",
  [RIBBONS_NAMES.EXHIBITOR]: "#2E8540",
  [RIBBONS_NAMES.SPONSOR]: "#B8860B",
  [RIBBONS_NAMES.STAFF]: "#5B616B",
  [RIBBONS_NAMES.PRESS]: "#8E44AD",
  [RIBBONS_NAMES.FIRST_TIMER]: "#C0392B",
});
