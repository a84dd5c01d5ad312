import { schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import searchCache from "korvessa-schema/types/search-cache";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";
import { MAP_FEATURE_TYPES } from "korvessa-utilities/constants/maps";
import { valuesOf } from "korvessa-utilities/constants/table";

/** A shape on a map that marks a location. */
export const MapFeatureSchema = schema(
  {
    type: { type: String, allowedValues: valuesOf(MAP_FEATURE_TYPES) },
    /** The points of the shape on the map's image. */
    coordinates: { type: Array, defaultValue: [] },
    "coordinates.$": Array,
    "coordinates.$.$": Number,
  },
  "everyone",
)
  .extend(hasOne("map"))
  .extend(hasOne("location"))
  .extend(communityOwned())
  .extend(searchCache)
  .extend(timestamps);
