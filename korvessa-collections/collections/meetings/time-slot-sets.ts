/*
 * Defines the collection of time slot sets and mirrors each set's list of locations onto the
 * locations themselves. The hooks after an insert, update or remove all lead to #tellLocations,
 * which reads the set as it is now and brings timeSlotSetsIds of the community's locations in line
 * with it. The set's locationsIds is the source, and the field on the locations is derived from
 * it.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, {
  type AfterInsert,
  type AfterRemove,
  type AfterUpdate,
} from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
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
  trackable(["communityId"]),
) {
  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    super.afterInsert(id, document, options, context);
    this.#tellLocations([{ ...document, _id: id }]);
  }

  /**
   * Of the previous values only the id and communityId are used, since the current list is read
   * from the store. Without prevValues no location is touched.
   */
  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    super.afterUpdate(selector, modifier, options, result, context);
    this.#tellLocations(
      Object.entries(context.prevValues ?? {}).map(([_id, before]) => ({ ...before, _id })),
    );
  }

  /**
   * A removed set is no longer found, so its list counts as empty. Then $nin matches each location
   * of the community, and the id is taken from all that had it.
   */
  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    super.afterRemove(selector, options, result, context);
    this.#tellLocations(context.removedItems ?? []);
  }

  /** The locations know in which sets their slots are offered. One that is in no set any more is in all again. */
  #tellLocations(sets: readonly Document[]): void {
    if (!isServer) return;
    const locations = getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS);
    // One update may concern many locations, hence multi. With noHooks the locations' own hooks do
    // not run for this derived field.
    const options = { multi: true, noHooks: true };
    for (const { _id, communityId } of sets) {
      const { locationsIds = [] } = this.findOne(_id) ?? {};
      const isOffered = { communityId, _id: { $in: locationsIds } };
      const isLeft = { communityId, _id: { $nin: locationsIds } };
      // Must come before the $pull. It matches locations that have this set alone and drops the
      // whole field, where $pull would leave an empty array that this selector no longer finds. If
      // set A loses two locations, one with [A] ends up without the field, and one with [A, B]
      // keeps [B].
      locations.update({ ...isLeft, timeSlotSetsIds: [_id] }, { $unset: { timeSlotSetsIds: "" } }, options);
      locations.update({ ...isLeft, timeSlotSetsIds: _id }, { $pull: { timeSlotSetsIds: _id } }, options);
      // $addToSet adds nothing to a location that already has the id, so repeated updates of a set
      // make no duplicates.
      locations.update(isOffered, { $addToSet: { timeSlotSetsIds: _id } }, options);
    }
  }
}

/**
 * Types only: getCollection can thus know the class behind this name.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "meetings-timeSlotSets": TimeSlotSetsCollection;
  }
}

const TimeSlotSets = builder(TimeSlotSetsCollection, COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS);

export default TimeSlotSets;
