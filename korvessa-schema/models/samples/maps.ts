/*
 * Provides example documents and updates for maps, map features and locations, keyed by collection
 * name. Two of the updates act on arrays, where the operator decides what counts as one element.
 */
import { MapSchema } from "korvessa-schema/models/map/map";
import { MapFeatureSchema } from "korvessa-schema/models/map/map-feature";
import { location } from "korvessa-schema/models/resources";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, sample, type Samples, STAMPS } from "./sample";

/**
 * Spread into the three documents, which thereby share the same Date objects.
 */
const owned = { communityId: ID, ...STAMPS };

/**
 * $push without $each appends its value as a single element, so [5, 5] becomes a third coordinate
 * pair, not two loose numbers. The booked period starts at 09:00 and lasts 60 minutes, hence
 * _endsAt at 10:00. $pull removes the periods whose meetingId matches, which here empties the
 * list.
 */
export const mapsSamples: Samples = {
  [COLLECTIONS_NAMES.MAPS]: sample(
    MapSchema,
    { name: "Ground floor", visible: true, overlayImageId: ID, ...owned },
    { $set: { visible: false } },
  ),
  [COLLECTIONS_NAMES.MAPS_FEATURES]: sample(
    MapFeatureSchema,
    {
      type: "Rectangle",
      coordinates: [
        [0, 0.5],
        [10, 20],
      ],
      mapId: ID,
      locationId: ID,
      ...owned,
    },
    { $push: { coordinates: [5, 5] } },
  ),
  [COLLECTIONS_NAMES.RESOURCES_LOCATIONS]: sample(
    location,
    {
      name: "Hall 1",
      capacity: 300,
      coordinates: { lat: 52.5, lng: 13.4 },
      isReservable: true,
      bookedPeriods: [
        {
          startsAt: new Date("2030-05-01T09:00Z"),
          duration: 60,
          _endsAt: new Date("2030-05-01T10:00Z"),
          meetingId: ID,
          communityId: ID,
        },
      ],
      _searchCache: [{ _id: ID, ref: "resources-locations", value: "hall 1" }],
      ...owned,
    },
    { $pull: { bookedPeriods: { meetingId: ID } } },
  ),
};
