import { readFileSync } from "node:fs";
import { withCommas } from "imports/manage/import/with-commas";
import type { PlanPicture } from "imports/manage/plan-picture";
import { openPlaces } from "korvessa-api/utils/access/typed-places";
import type Location from "korvessa-collections/models/resources/location";
import { convertToJson } from "korvessa-importer/server/adapters/csv/csv-adapter";
import { decodeText } from "korvessa-importer/server/adapters/csv/decode-text";
import { getCollection } from "korvessa-platform/collection/registry";
import { foldedText } from "korvessa-platform/documents/folded-text";
import type { Fields } from "korvessa-platform/ejson";
import { CSV_MARK, toCsvLine } from "korvessa-utilities/common/csv";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { MAP_FEATURE_TYPES, type MapFeatureType } from "korvessa-utilities/constants/maps";
import { groupBy } from "korvessa-vendor/lodash";

const COLUMNS = ["Place", "X", "Y", "Width", "Height"] as const;

type Size = Pick<PlanPicture, "width" | "height" | "scale">;

/** What marks a place on a map. Its points count upwards from the lower edge, and then to the right, in pixels. */
export type Mark = Readonly<{
  locationId: string;
  type: MapFeatureType;
  coordinates: readonly (readonly number[])[];
}>;

const byName = new Intl.Collator("en", { numeric: true });

/** The rooms and stands that agenda and exhibitors name, and those that can be booked. */
export const findPlaces = (communityId: string): Location[] =>
  getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS)
    .find({ $and: [{ communityId, removedAt: null }, openPlaces({ communityId })] })
    .fetch()
    .toSorted((one, other) => byName.compare(one.name, other.name));

type Box = Readonly<{ x: number; y: number; width: number; height: number }>;

/** Nothing where a row has no numbers, as for a place of another plan; null where they say no box or point. */
function readBox(row: Fields): Box | null | undefined {
  const cells = COLUMNS.slice(1).map((column) => textOf(row, column) ?? "");
  if (cells.every((cell) => cell === "")) return undefined;
  // Spreadsheets of many countries put a comma before the decimals.
  const [x = 0, y = 0, width = 0, height = 0] = cells.map((cell) => Number(cell.replace(",", ".")));
  const isWhole = cells[0] !== "" && cells[1] !== "" && width > 0 === height > 0;
  return isWhole && x + y + width + height < Infinity && width >= 0 && height >= 0
    ? { x, y, width, height }
    : null;
}

function toMark(locationId: string, { x, y, width, height }: Box, size: Size): Mark {
  const { scale } = size;
  const [left, right] = [x * scale, (x + width) * scale];
  const [top, bottom] = [(size.height - y) * scale, (size.height - y - height) * scale];
  if (width === 0) return { locationId, type: MAP_FEATURE_TYPES.POINT, coordinates: [[top, left]] };
  const coordinates = [
    [top, left],
    [top, right],
    [bottom, right],
    [bottom, left],
  ];
  return { locationId, type: MAP_FEATURE_TYPES.RECTANGLE, coordinates };
}

/** A stand at the edge may be drawn over it by the width of a line. */
const MARGIN = 0.01;

function isInside({ x, y, width, height }: Box, size: Size): boolean {
  const [wide, high] = [size.width * MARGIN, size.height * MARGIN];
  return x >= -wide && y >= -high && x + width <= size.width + wide && y + height <= size.height + high;
}

/** Whether all places are in the upper left quarter: numbers in millimetres come there on a picture with more pixels. */
export function areInCorner(marks: readonly Mark[], { width, height, scale }: Size): boolean {
  const points = marks.flatMap(({ coordinates }) => coordinates);
  const isThere = ([up = 0, across = 0]: readonly number[]): boolean =>
    up > (height * scale) / 2 && across < (width * scale) / 2;
  return marks.length > 1 && points.every(isThere);
}

const REASONS = {
  unknown: "Not marked, since neither agenda nor exhibitors name them",
  unreadable: "Not marked, since their numbers are no point and no box",
  outside: "Not marked, since they lie outside of the picture",
  twice: "More than once in the file, where the first row counts",
} as const;

type LeftOut = Readonly<{ reason: string; names: readonly string[] }>;

/** The places of a file, as far as the event has them and they lie on the picture. */
export async function readMarks(
  file: string,
  { places, size }: Readonly<{ places: readonly Location[]; size: Size }>,
): Promise<Readonly<{ marks: readonly Mark[]; leftOut: readonly LeftOut[] }>> {
  const text = decodeText(await withCommas(readFileSync(file)));
  // Whoever types a file may leave out the last cells and the last line end.
  const rows = await convertToJson(`${text}\n`);
  const missing = COLUMNS.slice(0, 3).filter((column) => !rows.some((row) => column in row));
  if (missing.length > 0) throw new Error(`"${file}" has no column "${missing.join('", "')}"`);
  const byText = new Map(places.toReversed().map((place) => [foldedText(place.name.trim()), place._id]));
  const marks = new Map<string, Mark>();
  const leftOut: { reason: string; name: string }[] = [];
  for (const row of rows) {
    const name = textOf(row, "Place") ?? "";
    const box = readBox(row);
    if (box === undefined) continue;
    const id = places.find((place) => place.name === name)?._id ?? byText.get(foldedText(name));
    const leave = (why: keyof typeof REASONS) => leftOut.push({ reason: REASONS[why], name });
    if (!id) leave("unknown");
    else if (marks.has(id)) leave("twice");
    else if (!box) leave("unreadable");
    else if (!isInside(box, size)) leave("outside");
    else marks.set(id, toMark(id, box, size));
  }
  const reasons = Object.entries(groupBy(leftOut, "reason"));
  return {
    marks: [...marks.values()],
    leftOut: reasons.map(([reason, left]) => ({ reason, names: left.map(({ name }) => name) })),
  };
}

const round = (value: number): number => Math.round(value * 100) / 100;

/** The row of a place that is marked, if only by a shape that no file can say: then by the box around it. */
function toNumbers({ coordinates }: Pick<Mark, "coordinates">, size: Size): readonly number[] {
  const ups = coordinates.map(([up = 0]) => up / size.scale);
  const rights = coordinates.map(([, right = 0]) => right / size.scale);
  const [top, left] = [Math.max(...ups), Math.min(...rights)];
  const [width, height] = [Math.max(...rights) - left, top - Math.min(...ups)];
  return [left, size.height - top, ...(width > 0 ? [width, height] : [])].map(round);
}

/** A file with all places, and the numbers of those that a plan shows. */
export function writeMarks(
  places: readonly Location[],
  present?: Readonly<{ marks: readonly Pick<Mark, "locationId" | "coordinates">[]; size: Size }>,
): string {
  const rows = places.map(({ _id, name }) => {
    const mark = present?.marks.find(({ locationId }) => locationId === _id);
    const numbers = present && mark ? toNumbers(mark, present.size) : [];
    return [name, ...COLUMNS.slice(1).map((_, index) => numbers[index])];
  });
  return CSV_MARK + [COLUMNS, ...rows].map(toCsvLine).join("");
}
