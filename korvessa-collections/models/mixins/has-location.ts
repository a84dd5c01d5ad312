/*
 * Tells where a record takes place by trying a stored room first, then the net, then a trade show,
 * and stops at the first that applies. Apart from a stored room, the answer is a bare object with
 * a name, so callers can count on no other field.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { ClassOf } from "korvessa-collections/helpers/mix";
import type Location from "korvessa-collections/models/resources/location";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { MEETINGS_TYPES_LABELS } from "korvessa-utilities/constants/meetings";

type Located = {
  locationId?: string | undefined;
  isTradeShow?: boolean | undefined;
  enabledForZEMLO?: boolean | undefined;
  meetingZEMLOMode?: keyof typeof MEETINGS_TYPES_LABELS | undefined;
  /** Whether it takes place on the net. */
  isVirtual?(): boolean;
};

/** Records that take place somewhere: in a room, or on the net, which then stands in the room's place. */
const hasLocation =
  () =>
  <Base extends ClassOf<Located>>(base: Base) =>
    class HasLocation extends base {
      getLocation(): Location | Readonly<{ name: string }> | undefined {
        // An id settles the matter even if its room is not found: the answer is then undefined,
        // and neither the net nor the trade show is tried.
        if (this.locationId)
          return getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS).findOne(this.locationId);
        if (this.isVirtual?.()) {
          // The record's own mode counts only if enabledForZEMLO is set. If it is set without a
          // mode, the answer is undefined, even for a trade show.
          const kind = this.enabledForZEMLO ? this.meetingZEMLOMode : "PRE_RECORDED";
          return kind && { name: MEETINGS_TYPES_LABELS[kind] };
        }
        return this.isTradeShow ? { name: MEETINGS_TYPES_LABELS.TRADE_SHOW } : undefined;
      }

      locationName(): string {
        return this.getLocation()?.name ?? "";
      }
    };

export default hasLocation;
