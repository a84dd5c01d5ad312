import { AGENDA_VIEWS_TYPES } from "korvessa-utilities/constants/agenda";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";

type Asked = Readonly<{
  sortBy?: readonly Sort[] | undefined;
  filterCount?: number | undefined;
  calendar?: Readonly<{ publicMeetingsDaysInTimeZone?: readonly unknown[] | undefined }> | null | undefined;
  /** So many meetings are found without it. */
  minCount?: number | undefined;
  maxDayCount?: number | undefined;
}>;

/** Hours lead through a long agenda in its order, unless it has too many days. */
export const isQuickSkippable = ({
  sortBy: [first] = [],
  filterCount = 0,
  calendar,
  minCount = 30,
  maxDayCount = AGENDA_VIEWS_TYPES.TILES.maxDayCount,
}: Asked): boolean =>
  filterCount > minCount &&
  (calendar?.publicMeetingsDaysInTimeZone?.length ?? 0) <= maxDayCount &&
  first?.field === "startsAt" &&
  first.order === SORT_ORDER.ASCENDING;
