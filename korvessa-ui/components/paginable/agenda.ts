import { isOnItsWay, namesOf, nearestName, scrollToGroup } from "korvessa-ui/components/paginable/jumps";
import { shouldResetPaginableOnQuickSkip } from "korvessa-ui/components/paginable/reset-on-quick-skip";
import type { ResettingCommunity } from "korvessa-ui/components/paginable/reset-on-quick-skip";
import type { CommonManager } from "korvessa-ui/composers/paginable/manager";
import { memberOf } from "korvessa-utilities/common/operation";
import { findLastIndex, minBy } from "korvessa-vendor/lodash";

/*
 * The agenda: meetings under the headings of their days and times. Headings and groups are named by the ISO text of
 * their moment, a day by that of its first one.
 */

export const TIME_HEADING = "time-heading";
export const DATE_HEADING = "date-heading";

type Moment = Date | Readonly<{ valueOf: () => number }>;
type Day = Readonly<{ startsAt?: Moment | undefined; count?: number | undefined }>;

export type AgendaProps = Readonly<{
  isLoading?: boolean | undefined;
  skip?: number | undefined;
  skipTo?: unknown;
  community?: ResettingCommunity;
  calendar?: Readonly<{ publicMeetingsDaysInTimeZone?: readonly Day[] | undefined }> | null | undefined;
}>;

/** A date, a moment of the date library, or an ISO text, in milliseconds. */
const timeOf = (moment: unknown): number => {
  if (moment == null) return NaN;
  return typeof moment === "string" ? Date.parse(moment) : Number(moment.valueOf());
};

const daysOf = ({ calendar }: AgendaProps): readonly Day[] => calendar?.publicMeetingsDaysInTimeZone ?? [];

/** The day on which something begins; -1 before the first one. */
const dayOfTime = (props: AgendaProps, startsAt: unknown): number =>
  findLastIndex([...daysOf(props)], (day) => timeOf(day.startsAt) <= timeOf(startsAt));

/** The day that holds the meeting at a place of the list. */
function dayOfSkip(props: AgendaProps, skip: number): number {
  let before = 0;
  const index = daysOf(props).findIndex(({ count = 0 }) => (before += count) > skip);
  return Math.max(0, index);
}

/** The day with which the agenda begins: while earlier meetings come, its page is theirs already. */
export const firstDay = (
  props: AgendaProps,
  [first]: readonly Readonly<{ startsAt?: Moment | undefined }>[],
): number => (first?.startsAt ? dayOfTime(props, first.startsAt) : dayOfSkip(props, props.skip ?? 0));

type Band = Readonly<{ index: number; startsAt?: Moment | string | undefined; useDefer?: boolean }>;

/** Shows a day as the active one, and keeps the place of its first meeting. */
export function updateActiveDayBand(
  manager: CommonManager,
  { index, startsAt, useDefer = false }: Band,
  props: AgendaProps,
): boolean {
  if (isOnItsWay(props)) return false;
  const update = (): void => {
    const nearest =
      startsAt &&
      minBy([...manager.getItems()], (item) =>
        Math.abs(timeOf(memberOf(item, "startsAt")) - timeOf(startsAt)),
      );
    if (nearest) manager.serializeScroll({ item: nearest }, { skipHash: true });
    if (manager.getCustomState()["dayBandActiveIndex"] !== index)
      manager.setCustomState({ dayBandActiveIndex: index });
  };
  if (useDefer) setTimeout(update);
  else update();
  return true;
}

type Entry = Readonly<{
  item?: object | undefined;
  skip?: number | undefined;
  queueBehavior?: boolean;
  useDefer?: boolean;
}>;

const canUpdateBand = (
  manager: CommonManager,
): manager is CommonManager & Readonly<{ updateActiveDayBand: (band: Band) => void }> =>
  "updateActiveDayBand" in manager && typeof manager.updateActiveDayBand === "function";

/** The reader has come to another meeting: its day is the active one, as soon as the list is there. */
export function enterItem(
  manager: CommonManager,
  { item, skip, queueBehavior = false, useDefer = false }: Entry,
  props: AgendaProps,
): boolean {
  const startsAt = memberOf(item, "startsAt");
  const index = startsAt ? dayOfTime(props, startsAt) : dayOfSkip(props, skip ?? props.skip ?? 0);
  if (!queueBehavior || !canUpdateBand(manager))
    return updateActiveDayBand(manager, { index, useDefer }, props);
  manager.updateActiveDayBand({ index, useDefer });
  return true;
}

/** The first heading of the wanted moment or after it, as far as that is loaded, else the last one before. */
function headingFor(names: readonly string[], date: string): string | undefined {
  const wanted = Date.parse(date);
  const next = names.filter((name) => Date.parse(name) >= wanted);
  return nearestName(next.length > 0 ? next : names, wanted, Date.parse);
}

/** Goes to the wanted time or day, or to the next one at which something begins. */
const scrollToMoment =
  (headingType: string, headingTypes: readonly string[]) =>
  (manager: CommonManager, { date }: Readonly<{ date: string }>, props: AgendaProps): boolean => {
    if (isOnItsWay(props)) return false;
    const name = headingFor(namesOf(manager, headingType), date) ?? date;
    const enter = (): boolean =>
      enterItem(manager, { item: { startsAt: name }, queueBehavior: true, useDefer: true }, props);
    // The list begins there already, and only its day has to follow.
    if (shouldResetPaginableOnQuickSkip(props.community)) {
      scrollToGroup(manager, name, headingTypes);
      enter();
      return true;
    }
    if (!scrollToGroup(manager, name, headingTypes)) return false;
    setTimeout(enter);
    return true;
  };

export const scrollToHour = scrollToMoment(TIME_HEADING, [TIME_HEADING]);
export const scrollToDay = scrollToMoment(DATE_HEADING, [TIME_HEADING, DATE_HEADING]);
