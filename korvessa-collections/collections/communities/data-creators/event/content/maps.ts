/*
 * Copies the floor plans of one event into another, then the marks on them together with the rooms
 * or stands they point to. Ids follow from the originals', so a mark can name its map and place
 * without looking the copies up. Maps have to be done first, because a mark is dropped when the
 * copy of its map isn't stored.
 */
import {
  type Cloning,
  copyIdOf,
  findOriginal,
  isCloned,
  store,
} from "korvessa-collections/collections/communities/data-creators/event/content/cloning";
import { cloneImage } from "korvessa-collections/collections/communities/data-creators/event/content/widgets";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pick } from "korvessa-vendor/lodash";

const { MAPS, MAPS_FEATURES, RESOURCES_LOCATIONS } = COLLECTIONS_NAMES;

export function cloneMap(map: Document, cloning: Cloning): void {
  const _id = copyIdOf(cloning, map._id);
  // Checked before the image is copied, since image copies get random ids and a second run would
  // make another one.
  if (map["removedAt"] || isCloned(MAPS, _id)) return;
  const overlayImageId = cloneImage(textOf(map, "overlayImageId") ?? "", cloning);
  store(MAPS, { ...map, overlayImageId }, _id, cloning);
}

/** What makes a room or stand. Who is there, and when, is another matter in each event. */
const OF_PLACE = ["name", "address", "capacity", "coordinates", "isManaged"];

/** Copies a mark with its room or stand, where the new event's lists find it by its name. */
export function cloneMark(mark: Document, cloning: Cloning): void {
  const { communityId } = cloning;
  const [_id, mapId] = [mark._id, textOf(mark, "mapId") ?? ""].map((id) => copyIdOf(cloning, id));
  const place = findOriginal(RESOURCES_LOCATIONS, textOf(mark, "locationId") ?? "", cloning);
  // Marks of removed maps end here too, as those maps never get a copy.
  if (!_id || !mapId || !place || isCloned(MAPS_FEATURES, _id) || !isCloned(MAPS, mapId)) return;
  const locationId = copyIdOf(cloning, place._id);
  // Several marks may share one place, and an interrupted run may have stored it already.
  if (!isCloned(RESOURCES_LOCATIONS, locationId))
    getCollection(RESOURCES_LOCATIONS).insert({ ...pick(place, OF_PLACE), _id: locationId, communityId });
  const shape = pick(mark, "type", "coordinates");
  getCollection(MAPS_FEATURES).insert({ ...shape, _id, mapId, locationId, communityId });
}
