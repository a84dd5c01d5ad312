import { bookedPeriod } from "korvessa-schema/models/resources/booked-period";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned, identifiable } from "korvessa-schema/types/helpers";
import { flag } from "korvessa-schema/types/optional";
import removable from "korvessa-schema/types/removable";
import sampleData from "korvessa-schema/types/sample-data";
import searchCache from "korvessa-schema/types/search-cache";
import timestamps from "korvessa-schema/types/timestamps";

/** A room, hall or booth in which a community meets. */
const locationSchema = schema(
  {
    address: { type: String, optional: true, max: 300 },
    capacity: { type: Number, optional: true, min: 1 },
    name: { type: String, max: 100 },
    coordinates: { type: schema({ lat: Number, lng: Number }), optional: true },
    /** Marked on a map. */
    isMapped: flag,
    /** Only when this is false, lists leave the location out. */
    isManaged: flag,
    /** Can be chosen for private meetings. */
    isReservable: flag,
    isDoubleBookable: flag,
    /** For whom the location is reserved. */
    organizationsIds: { type: Array, optional: true },
    "organizationsIds.$": Id,
    /** Tells which times are free without a look at the meetings. */
    bookedPeriods: { type: Array, optional: true, defaultValue: [], readers: "members" },
    "bookedPeriods.$": bookedPeriod,
  },
  "everyone",
)
  .extend(identifiable("timeSlotSetsIds", { multiple: true, optional: true }))
  .extend(communityOwned())
  .extend(searchCache)
  .extend(sampleData)
  .extend(timestamps)
  .extend(removable);

export type Location = DocumentOf<typeof locationSchema>;

export default locationSchema;
