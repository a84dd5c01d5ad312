import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import TimeSlotSet from "korvessa-collections/models/meetings/time-slot-set";
import * as timeSlotSetsQueries from "korvessa-collections/query-builders/meetings/time-slot-sets";
import { timeSlotSet } from "korvessa-schema/models/meetings/time-slot-set";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** When private meetings can be booked. */
class TimeSlotSetsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS,
    schema: timeSlotSet,
    record: TimeSlotSet,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  queryable2(timeSlotSetsQueries),
  persistable,
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "meetings-timeSlotSets": TimeSlotSetsCollection;
  }
}

export const TimeSlotSets = builder(TimeSlotSetsCollection, COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS);

export default TimeSlotSets;
