/*
 * Gives access to the marks placed on a map and to its overlay image. Each comes as a cursor or as
 * fetched records, and the fetching methods go through the cursor ones, so selectors are written
 * once and options reach the query unchanged.
 */
import type { FindOptions } from "korvessa-platform/collection/collection";
import type { Cursor } from "korvessa-platform/collection/cursor";
import { getCollection } from "korvessa-platform/collection/registry";
import type Image from "korvessa-collections/models/image";
import type { MapFeatureModel } from "korvessa-collections/models/maps/map-feature";
import { recordOf } from "korvessa-collections/models/record";
import { MapSchema } from "korvessa-schema/models/map/map";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** A picture of the venue on which rooms and booths are marked. */
export class MapModel extends recordOf(MapSchema) {
  getMapFeaturesCursor(options?: FindOptions): Cursor<MapFeatureModel> {
    // The marks point to their map, which keeps no list of them here.
    return getCollection(COLLECTIONS_NAMES.MAPS_FEATURES).find({ mapId: this._id }, options);
  }

  getMapFeatures(options?: FindOptions): MapFeatureModel[] {
    return this.getMapFeaturesCursor(options).fetch();
  }

  getOverlayImageCursor(options?: FindOptions): Cursor<Image> {
    return getCollection(COLLECTIONS_NAMES.IMAGES).find({ _id: { $in: [this.overlayImageId] } }, options);
  }

  getOverlayImage(options?: FindOptions): Image | null {
    // The selector names a single id, so the first record is the only one; none gives null.
    return this.getOverlayImageCursor(options).fetch()[0] ?? null;
  }
}
