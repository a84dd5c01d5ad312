/*
 * Publishes what calendars and agendas are arranged by: the roles in meetings, the sets of time
 * slots and the days of the event. The first two are plain lookups, while the days may have to be
 * made before they can be selected.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { publication } from "korvessa-api/publications/publication";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import moment from "korvessa-utilities/common/dates";

const { MEETINGS_CALENDARS, MEETINGS_ROLES, MEETINGS_TIME_SLOT_SETS } = COLLECTIONS_NAMES;

publication("meetings/roles#byCurrentCommunity", ({ find }) => find(MEETINGS_ROLES, "community"));
publication("meetings/roles#byId", ({ find }) => find(MEETINGS_ROLES, "id"));
publication("meetings/timeSlotSets#byCurrentCommunity", ({ find }) =>
  find(MEETINGS_TIME_SLOT_SETS, "community"),
);

/** The days of the event as one time zone cuts them. The first who asks for a zone has its calendar made. */
publication("meetings/calendars#byCurrentCommunity", ({ viewer: { communityId }, terms, select }) => {
  const timeZone = textOf(terms, "timeZone") ?? "";
  // A missing or unknown zone ends here, before a calendar is looked up for it.
  if (!communityId || !moment.tz.zone(timeZone)) return undefined;
  // This comes before the select, and what it reads does not make the publication run again.
  nonreactive(() => getCollection(MEETINGS_CALENDARS).findInTimeZone({ communityId, timeZone }));
  return select(MEETINGS_CALENDARS, { timeZone });
});
