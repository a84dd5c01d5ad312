import {
  type AgendaProps,
  DATE_HEADING,
  enterItem,
  scrollToDay,
  scrollToHour,
  TIME_HEADING,
  updateActiveDayBand,
} from "korvessa-ui/components/paginable/agenda";
import { isOnItsWay, namesOf, nearestName, scrollToGroup } from "korvessa-ui/components/paginable/jumps";
import { KEPT_PLACE, NO_PLACE } from "korvessa-ui/components/paginable/kept-place";
import { shouldResetPaginableOnQuickSkip } from "korvessa-ui/components/paginable/reset-on-quick-skip";
import type { ResettingCommunity } from "korvessa-ui/components/paginable/reset-on-quick-skip";
import { COMPONENT_TYPES } from "korvessa-ui/composers/paginable/constants";
import type { CommonManager } from "korvessa-ui/composers/paginable/manager";
import type { ItemEntry } from "korvessa-ui/composers/paginable/options";
import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";

export { shouldResetPaginableOnQuickSkip };

type Scanned = Readonly<Partial<Pick<TableHandlers, "onScan">>>;

/** The list's own state opens the next page. */
const common = {
  totalPropName: "filterCount",
  onLoadMore: ({ onScan }: Scanned, { skip }: Readonly<{ skip: number }>): void => onScan?.({ skip }),
} as const;

/** However far somebody scrolls, the page holds no more than these pages of the list. */
const LONG_LIST = { maxActiveSkips: 3 } as const;

type Jumping = Scanned &
  Readonly<{ isLoading?: boolean | undefined; skipTo?: unknown; community?: ResettingCommunity }>;

const codeOf = (name: string): number => name.toLowerCase().codePointAt(0) ?? 0;

function scrollToLetter(
  manager: CommonManager,
  { letter }: Readonly<{ letter: string }>,
  props: Jumping,
): boolean {
  if (shouldResetPaginableOnQuickSkip(props.community)) return true;
  if (isOnItsWay(props)) return false;
  const { HEADING } = COMPONENT_TYPES;
  const name = nearestName(namesOf(manager, HEADING), codeOf(letter), codeOf);
  return name !== undefined && scrollToGroup(manager, name, [HEADING]);
}

type Options<Prop> = Readonly<{
  itemsPropName?: Prop;
  /** Whoever comes back stands where they were. */
  keepScroll?: boolean;
}>;

/** The pages of a list under the letters of the alphabet. */
export function paginableConfigForAlphabeticList<const Prop extends string = "profiles">(
  options?: Options<Prop>,
) {
  const { itemsPropName = "profiles", keepScroll = true } = options ?? {};
  return {
    ...common,
    ...LONG_LIST,
    ...(keepScroll ? KEPT_PLACE : NO_PLACE),
    itemsPropName,
    customBehaviors: { scrollToLetter },
  } as const;
}

/** The pages of a list of people. */
export const paginableConfigForProfilesList = paginableConfigForAlphabeticList();

/** The pages of the agenda. */
export const paginableConfigForMeetingList = ({
  keepScroll = true,
}: Readonly<{ keepScroll?: boolean }> = {}) =>
  ({
    ...common,
    ...LONG_LIST,
    ...(keepScroll ? KEPT_PLACE : NO_PLACE),
    itemsPropName: "meetings",
    customComponentTypes: [TIME_HEADING, DATE_HEADING],
    typesToKeepScroll: [COMPONENT_TYPES.ITEM, DATE_HEADING],
    customBehaviors: { updateActiveDayBand, scrollToHour, scrollToDay },
    onItemEnter: (manager: CommonManager, entry: ItemEntry, props: AgendaProps & Scanned) =>
      enterItem(manager, entry, props),
  }) as const;

/** The pages of the meetings that belong to the page's person, organisation or meeting. */
export const paginableConfigForMeetingsGallery = { ...common, itemsPropName: "meetings" } as const;

/** The pages of those whom an organisation has met. */
export const paginableConfigForLeadsList = { ...common, ...LONG_LIST, itemsPropName: "leads" } as const;

/** The pages of a list of messages. */
export const paginableConfigForMessagesList = { ...common, itemsPropName: "messages" } as const;
