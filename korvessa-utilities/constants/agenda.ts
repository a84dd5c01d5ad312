import { byValue, table, type ValueOf } from "./table";

/** What an agenda view can do. */
export type AgendaView = Readonly<{
  value?: string;
  paginable: boolean;
  /** The list can start at the present moment instead of the first day. */
  currentTimeSkippable: boolean;
  isTileKind: boolean;
  hasDaySwitcher: boolean;
  minDayCount?: number;
  maxDayCount?: number;
  isPrintable?: true;
  showDescription?: true;
}>;

const TILES = {
  paginable: true,
  currentTimeSkippable: true,
  isTileKind: true,
  hasDaySwitcher: true,
  minDayCount: 1,
  maxDayCount: 21,
} as const;

const PRINTABLE = {
  paginable: false,
  currentTimeSkippable: true,
  isTileKind: true,
  hasDaySwitcher: true,
  isPrintable: true,
} as const;

export const AGENDA_VIEWS_TYPES = table({
  TILES: { value: "tiles", ...TILES },
  CALENDAR: {
    value: "calendar",
    paginable: false,
    currentTimeSkippable: false,
    isTileKind: false,
    hasDaySwitcher: false,
  },
  PRINTABLE: { value: "printable", ...PRINTABLE },
  PRINTABLE_DESCRIPTION: { value: "printable-description", ...PRINTABLE, showDescription: true },
});

export type AgendaViewType = ValueOf<typeof AGENDA_VIEWS_TYPES>["value"];

/** A missing view reads as the tiles: the entry "undefined" is what `String` makes of it. */
export const AGENDA_VIEWS_TYPES_BY_VALUE: Readonly<Record<string, AgendaView>> = table({
  ...byValue<AgendaView & { value: string }>(AGENDA_VIEWS_TYPES),
  undefined: TILES,
});

/** The flags of the view that a list has stored, if any. */
export const getAgendaView = (value?: string | null): AgendaView =>
  AGENDA_VIEWS_TYPES_BY_VALUE[value ?? "undefined"] ?? TILES;

/** The views in which a list of meetings can open. */
export const AGENDA_VIEWS_TYPES_VALUES = table([
  AGENDA_VIEWS_TYPES.TILES.value,
  AGENDA_VIEWS_TYPES.CALENDAR.value,
]);

export const CALENDAR_VIEWS_TYPES = table({
  MONTH: "month",
  WEEK: "week",
  DAY: "day",
  ACTIVE_DAYS: "active-days",
});

export type CalendarViewType = ValueOf<typeof CALENDAR_VIEWS_TYPES>;

/** The views' labels; a missing view is labelled like the active days. */
export const CALENDAR_VIEWS_CONFIGS = table({
  [CALENDAR_VIEWS_TYPES.MONTH]: "Month",
  [CALENDAR_VIEWS_TYPES.WEEK]: "Week",
  [CALENDAR_VIEWS_TYPES.DAY]: "Day",
  [CALENDAR_VIEWS_TYPES.ACTIVE_DAYS]: "Active",
  undefined: "Active",
});

export const CALENDAR_NAVIGATE = table({ PREVIOUS: "PREV", NEXT: "NEXT", TODAY: "TODAY", DATE: "DATE" });

/** Slots in each step of the calendar's time column. */
export const CALENDAR_TIMESLOTS = 1;
