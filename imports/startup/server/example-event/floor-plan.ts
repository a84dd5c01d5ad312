/*
 * Turns rectangles, a point and a polygon, measured in pixels on a picture, into the features of a
 * map. The places are fixed when the module loads; writeFloorPlan then stores the picture, the map
 * that refers to it and one feature for each place, in that order, because each step needs the id
 * from the one before. A place finds its location by its name in the map of rooms that the caller
 * passes.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { MAP_FEATURE_TYPES } from "korvessa-utilities/constants/maps";

const { IMAGES, MAPS, MAPS_FEATURES } = COLLECTIONS_NAMES;
const { POINT, RECTANGLE, POLYGON } = MAP_FEATURE_TYPES;

const PICTURE = "/packages/korvessa-styles/images/example-floor-plan.svg";
/**
 * The picture's height in the pixels that the outlines use. It is the base for turning y around,
 * so it has to change together with the picture, or the features will shift up or down.
 */
const HEIGHT = 1000;

type Corner = readonly [x: number, y: number];

/**
 * Goes round from the upper left corner: right, down, left. The first corner isn't repeated at the
 * end. The Great Hall, box(60, 60, 620, 400), becomes 60,60 then 680,60 then 680,460 then 60,460.
 */
const box = (x: number, y: number, width: number, height: number): readonly Corner[] => [
  [x, y],
  [x + width, y],
  [x + width, y + height],
  [x, y + height],
];

/**
 * Three rows of four. A booth is 110 by 100 and the steps are 135 and 130, which leaves gaps of 25
 * and 30. Index 5 is Booth 6: column 1 and row 1, so its upper left corner is at 710 + 135 = 845
 * and 420 + 130 = 550.
 */
const BOOTHS = Array.from(
  { length: 12 },
  (_, index) =>
    [
      `Booth ${index + 1}`,
      RECTANGLE,
      box(710 + 135 * (index % 4), 420 + 130 * Math.floor(index / 4), 110, 100),
    ] as const,
);

/** Where the rooms and booths are on the picture, in its pixels from its upper left corner. */
const PLACES: readonly (readonly [name: string, type: string, outline: readonly Corner[]])[] = [
  ["Great Hall", RECTANGLE, box(60, 60, 620, 400)],
  ["Boathouse", RECTANGLE, box(680, 60, 400, 260)],
  ["Lantern Room", POINT, [[1310, 285]]],
  ["Courtyard", POLYGON, box(60, 560, 500, 260)],
  ...BOOTHS,
];

/** Draws the event's places on a plan of the old boatyard. */
export function writeFloorPlan(communityId: string, rooms: ReadonlyMap<string, string>): void {
  const overlayImageId = getCollection(IMAGES).insert({
    communityId,
    url: PICTURE,
    filename: "floor-plan.svg",
    mimetype: "image/svg+xml",
    size: 4000,
  });
  const mapId = getCollection(MAPS).insert({
    communityId,
    name: "Old Boatyard, ground floor",
    visible: true,
    overlayImageId,
  });
  // The name itself isn't stored and serves only to find the location, so it must match a key of
  // the rooms exactly; otherwise locationId is undefined and the feature is still written without
  // a link. Coordinates are put down as height first, then x: the Lantern Room at 1310,285 becomes
  // 715,1310.
  for (const [name, type, outline] of PLACES)
    getCollection(MAPS_FEATURES).insert({
      communityId,
      mapId,
      type,
      locationId: rooms.get(name),
      // Maps count upwards from the lower edge.
      coordinates: outline.map(([x, y]) => [HEIGHT - y, x]),
    });
}
