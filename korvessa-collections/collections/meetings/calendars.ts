/*
 * Stores calendars by community and time zone, and has a missing one made when it is first asked
 * for. On the server findInTimeZone looks for the calendar, calls updateCalendars if there is
 * none, and then reads the result from the collection. In the browser it just reads what is there.
 */
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import { updateCalendars } from "korvessa-collections/collections/meetings/update-calendars";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import Calendar from "korvessa-collections/models/meetings/calendar";
import byCommunity from "korvessa-collections/query-builders/by-community";
import calendarSchema from "korvessa-schema/models/meetings/calendar";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The days of each community on which something takes place. */
class CalendarsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.MEETINGS_CALENDARS,
    schema: calendarSchema,
    record: Calendar,
  }),
  hooks,
  common,
  timestampable,
  redisNamespaceble,
  queryable2({ byCommunity }),
  persistable,
) {
  /** The days as they are in a time zone. From then on its calendar is kept up to date with the others. */
  findInTimeZone({
    communityId,
    timeZone,
  }: Readonly<{ communityId: string; timeZone: string }>): Calendar | undefined {
    const key = { communityId, timeZone };
    // Runs only while the pair has no calendar, so later calls merely read. The calendar has to be
    // written by the time updateCalendars returns, since the next line looks for it at once.
    if (isServer && !this.findOne(key)) updateCalendars([communityId], timeZone);
    // Callers must be ready for undefined: in the browser nothing is made, so a calendar that is
    // not there stays missing.
    return this.findOne(key);
  }
}

/**
 * Types the key in the registry's interface; nothing happens at run time.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "meetings-calendars": CalendarsCollection;
  }
}

const Calendars = builder(CalendarsCollection, COLLECTIONS_NAMES.MEETINGS_CALENDARS);

export default Calendars;
