/*
 * Describes a map by a name, an optional flag and an optional overlay image; the shapes are not
 * listed here, since each map feature points to its map.
 */
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import removable from "korvessa-schema/types/removable";
import sampleData from "korvessa-schema/types/sample-data";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";

/** A plan of the venue: an image on which features mark the locations. */
export const MapSchema = schema({ name: String, visible: { type: Boolean, optional: true } }, "everyone")
  .extend(hasOne("overlayImage", { optional: true }))
  .extend(communityOwned())
  .extend(timestamps)
  .extend(sampleData)
  .extend(removable);

export type VenueMap = DocumentOf<typeof MapSchema>;
