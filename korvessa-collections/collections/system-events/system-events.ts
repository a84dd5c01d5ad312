/*
 * Stores events for the statistics in two ways: persist keeps chosen fields of some data under a
 * given type, and registerLinkClickEvent stores a click as it comes. Both fill in the current time
 * if the event brings no date.
 */
import type { Fields } from "korvessa-platform/ejson";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import hooks from "korvessa-collections/collections/mixins/hooks";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import { SystemEventSchema, SystemEventType } from "korvessa-schema/models/system-events/system-event";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { ValueOf } from "korvessa-utilities/constants/table";
import { pick } from "korvessa-vendor/lodash";

/** What members have done, for the statistics. */
class SystemEvents extends mix(
  stored({ name: COLLECTIONS_NAMES.SYSTEM_EVENTS, schema: SystemEventSchema }),
  aggregatable,
  hooks,
  timestampable,
) {
  /** Stores an event with these fields of the data. An event belongs to a community: without one there is none. */
  persist(type: ValueOf<typeof SystemEventType>, data: Readonly<Fields>, fields: readonly string[]): void {
    const { communityId, eventDate = new Date() } = data;
    if (communityId === undefined) return;
    // The picked fields come first, so a field called type in the data cannot replace the given
    // one. From { communityId, a: 1, b: 2 } with the fields ["a"], b is left out.
    this.insert({ ...pick(data, fields), communityId, type, eventDate });
  }

  registerLinkClickEvent(event: Readonly<Fields>): string {
    // A date in the event wins over the current time, while the type is set last and cannot be
    // overridden.
    return this.insert({ eventDate: new Date(), ...event, type: SystemEventType.LINK_CLICK });
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "system-events": SystemEvents;
  }
}

export const SystemEventsCollection = new SystemEvents();
