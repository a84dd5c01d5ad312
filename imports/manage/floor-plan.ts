/*
 * Puts pictures of a venue on an event's page of maps and keeps the marks of its rooms and stands
 * in step with them. Bringing a plan reads the picture, takes the marks from a file of places or
 * from the plan of the same name, stores both and prints what is left to do. The same command
 * writes a list of places to fill in, or takes a plan out. Within an event, a plan is known by its
 * name. Imports use watchPlans to learn which rooms have newly ended up on no plan.
 */
import { existsSync, writeFileSync } from "node:fs";
import { basename } from "node:path";
import { Readable } from "node:stream";
import { SENDER } from "imports/manage/appearance";
import { openStoredData } from "imports/manage/data";
import { findEvent } from "imports/manage/find-event";
import type { Hint } from "imports/manage/import/hints";
import { describeFlaws, type PlanPicture, readPicture } from "imports/manage/plan-picture";
import { areInCorner, findPlaces, type Mark, readMarks, writeMarks } from "imports/manage/plan-places";
import { keepUpload, pathOf } from "korvessa-api/api/files/keep-upload";
import type Community from "korvessa-collections/models/communities/community";
import type { MapModel } from "korvessa-collections/models/maps/map";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PERMISSIONS_MODES } from "korvessa-utilities/constants/permission-modes";
import { CRUD, GROUPS, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { getUrl, TYPES } from "korvessa-utilities/constants/system-pages";
import { leaveFilesOf } from "korvessa-utilities/lib/files/own-files";
import type { CommandType } from "korvessa-vendor/commander";
import { difference, pick } from "korvessa-vendor/lodash";

const { IMAGES, MAPS, MAPS_FEATURES, NAV_LINKS, PERMISSIONS } = COLLECTIONS_NAMES;

/** Who may read agenda and exhibitors sees the plans too, which the rules of a half open event do not say. */
export function showPlansToVisitors({ _id: communityId, permissionsMode }: Community): void {
  // One plan is enough to know, hence the limit. An event without plans, or with another mode of
  // access, gets no new permission.
  const hasPlans = getCollection(MAPS).find({ communityId, removedAt: null }, { limit: 1 }).count() > 0;
  if (!hasPlans || permissionsMode !== PERMISSIONS_MODES.SEMI_PRIVATE) return;
  getCollection(PERMISSIONS).createWithRoles({
    communityId,
    source: SOURCE_ROLES.ANONYMOUS,
    can: [CRUD.READ],
    target: TARGET_ROLES.MAP,
    group: GROUPS.MEETINGS,
  });
}

const findPlan = ({ _id: communityId }: Community, name: string): MapModel | undefined =>
  getCollection(MAPS).findOne({ communityId, name, removedAt: null });

/** The picture that a plan has now, where this server keeps it. */
function presentPicture(plan: MapModel): PlanPicture | undefined {
  // The last part of the address is the name under which the file is kept. If no such file is
  // here, the result is undefined, and moveAlong then refuses to guess.
  const handle = plan.getOverlayImage()?.url.split("/").at(-1);
  return handle && existsSync(pathOf(handle)) ? readPicture(pathOf(handle)) : undefined;
}

/** The places of a plan that comes again, be it in another size. */
function moveAlong(plan: MapModel, picture: PlanPicture): readonly Mark[] {
  const marks = plan.getMapFeatures();
  // Without marks there is nothing to carry over, so a picture of any shape is accepted.
  if (marks.length === 0) return marks;
  const former = presentPicture(plan);
  // Without a former picture this divides by zero, which does no harm because the next condition
  // tests for that first.
  const grows = picture.width / (former?.width ?? 0);
  // Both axes grow by one factor, so the shape must match to within a hundredth of the new height.
  // From 100 × 80 to 200 × 160 the factor is 2 and 80 × 2 fits; from 200 × 160 to 100 × 100 it is
  // 0.5, and 80 is too far from 100.
  if (!former || Math.abs(former.height * grows - picture.height) > picture.height / 100)
    throw new Error(
      `The picture has another shape than the former one: say with --places where its places are`,
    );
  // Coordinates are stored multiplied by the picture's scale, so the old scale is taken out and
  // the new one put in. With equal scales and twice the width, the factor is 2.
  const factor = (grows * picture.scale) / former.scale;
  return marks.map(({ locationId, type, coordinates }) => ({
    locationId,
    type,
    coordinates: coordinates.map((point) => point.map((value) => value * factor)),
  }));
}

type Plan = Readonly<{ name: string; file: string; picture: PlanPicture; marks: readonly Mark[] }>;

/** A plan that gets another picture keeps its address. */
async function storePlan(
  { _id: communityId }: Community,
  { name, file, picture, marks }: Plan,
): Promise<void> {
  // The file is kept first because this has to be awaited; the records follow in one step without
  // waiting in between.
  const upload = await keepUpload({
    content: Readable.from([picture.content]),
    userId: SENDER,
    filename: basename(file),
    mimetype: picture.mimetype,
  });
  const [images, maps, features] = [getCollection(IMAGES), getCollection(MAPS), getCollection(MAPS_FEATURES)];
  atomic(() => {
    // Everybody hears of other pictures at once, and visitors may not see this one.
    const overlayImageId = images.insert({ ...upload, communityId }, { pushToRedis: false });
    // Looked up anew, since time has passed with the upload. An existing plan keeps its _id, and
    // so its address.
    const present = maps.findOne({ communityId, name, removedAt: null });
    // Taken before the plan points to the new picture, because the former one's id and url are
    // needed below.
    const former = present?.getOverlayImage();
    const mapId = present?._id ?? maps.insert({ communityId, name, visible: true, overlayImageId });
    maps.update({ _id: mapId, communityId }, { $set: { overlayImageId } });
    // A plan that is new, or had no picture, has nothing to give up.
    if (former) {
      images.remove({ _id: former._id, communityId });
      leaveFilesOf([pick(former, "_id", "url")]);
    }
    // The given marks replace the former ones as a whole: a place that is not among them is no
    // longer on this plan.
    features.remove({ mapId, communityId });
    for (const mark of marks) features.insert({ ...mark, mapId, communityId });
  });
}

function removePlan(event: Community, name: string): void {
  const plan = findPlan(event, name);
  // The error names the plans there are, so that a mistyped name can be put right.
  if (!plan) {
    const names = getCollection(MAPS).find({ communityId: event._id, removedAt: null });
    throw new Error(
      `There is no plan "${name}", only: ${names.map((other) => `"${other.name}"`).join(", ") || "none"}`,
    );
  }
  atomic(() => {
    // Fetched while the plan still exists, as its file is given up after the removal.
    const image = plan.getOverlayImage();
    getCollection(MAPS).remove({ _id: plan._id, communityId: event._id });
    if (image) leaveFilesOf([pick(image, "_id", "url")]);
  });
  console.log(`"${name}" is gone.`);
}

const SHOWN = 30;

/**
 * Of 32 names, the first 30 are written out, followed by "and 2 more".
 */
const list = (names: readonly string[]): string =>
  names.slice(0, SHOWN).join(", ") + (names.length > SHOWN ? ` and ${names.length - SHOWN} more` : "");

/** The event's places that no plan shows. */
function findUnmarked(communityId: string): readonly string[] {
  const marks = getCollection(MAPS_FEATURES).find({ communityId }).fetch();
  // Marks of all the event's plans count together, so a room on the plan of one floor is not
  // reported for lacking on another.
  const marked = new Set(marks.map(({ locationId }) => locationId));
  return findPlaces(communityId).flatMap(({ _id, name }) => (marked.has(_id) ? [] : name));
}

/** What is on no plan since a list has come: a room that it calls otherwise now leads nowhere. */
export function watchPlans({ _id: communityId }: Community): () => Hint {
  // An event without plans gets an empty list; otherwise each of its places would be reported
  // there.
  const find = (): readonly string[] =>
    getCollection(MAPS).find({ communityId, removedAt: null }, { limit: 1 }).count() > 0
      ? findUnmarked(communityId)
      : [];
  // Taken when watchPlans is called, so that call has to come before the import, and the returned
  // function is called after it. A room that was unmarked before stays out of the hint.
  const before = find();
  return () => ({
    items: difference(find(), before),
    tell: (names) => `On no floor plan: ${list(names)}. "floor-plan --help" says how they get there.`,
  });
}

/** Whether somebody has taken the page out of all menus. */
function isHidden(communityId: string): boolean {
  const links = getCollection(NAV_LINKS).find({ communityId, name: "Maps" }).fetch();
  // An event without such links does not count as hidden, and one link shown on either kind of
  // device is enough to lead there.
  return links.length > 0 && !links.some(({ showOnMobile, showOnDesktop }) => showOnMobile || showOnDesktop);
}

async function bringPlan(event: Community, file: string, name: string, placesFile?: string): Promise<void> {
  const picture = readPicture(file);
  // The marks are worked out before anything is stored: moveAlong measures the former picture,
  // which storePlan gives up, and a wrong shape has to stop the command while the old plan is
  // whole.
  const present = findPlan(event, name);
  const { marks, leftOut } =
    placesFile === undefined
      ? { marks: present ? moveAlong(present, picture) : [], leftOut: [] }
      : await readMarks(placesFile, { places: findPlaces(event._id), size: picture });
  await storePlan(event, { name, file, picture, marks });
  showPlansToVisitors(event);
  const { _id: communityId, slug = "" } = event;
  // Asked after storing, so that the new marks count. This looks at all plans of the event, not
  // just this one.
  const unmarked = findUnmarked(communityId);
  const lines = [
    `"${name}" is at ${event.appHost()}${getUrl(TYPES.MAPS)} with ${marks.length} places. It measures ${picture.width} × ${picture.height}.`,
    ...describeFlaws(picture),
    ...leftOut.map(({ reason, names }) => `${reason}: ${list(names)}`),
    ...(placesFile !== undefined && areInCorner(marks, picture)
      ? [
          "All places are in the upper left quarter. If they belong elsewhere, their numbers are in another unit, such as millimetres: bring the drawing as an SVG in that unit, or multiply them to fit the size above.",
        ]
      : []),
    ...(unmarked.length > 0 ? [`On no plan yet: ${list(unmarked)}`] : []),
    ...(isHidden(communityId) ? [`No menu leads there: "update-event ${slug} --show Maps" does.`] : []),
  ];
  console.log(lines.join("\n"));
}

function writePlaces(event: Community, file: string, name: string): void {
  const plan = findPlan(event, name);
  // Without a plan of this name, or without its picture, there is no size to count in, and the
  // places are listed without numbers.
  const picture = plan && presentPicture(plan);
  const places = findPlaces(event._id);
  const text = writeMarks(places, picture && { marks: plan.getMapFeatures(), size: picture });
  // The flag makes writing fail when the file exists, so numbers that somebody has filled in are
  // not lost.
  writeFileSync(file, text, { flag: "wx" });
  console.log(
    `The ${places.length} places of ${event.name ?? event._id} are in ${file}. Give those on the plan their numbers, and name the file with --places.`,
  );
}

type Options = Readonly<{ name: string; places?: string; writePlaces?: string; remove?: boolean }>;

export function floorPlan(program: CommandType): void {
  program
    .command("floor-plan")
    .description("shows a plan of the venue on the page of maps, with its rooms and stands")
    .argument("<event>", "its slug, domain or id")
    .argument("[picture]", "an SVG, PNG or JPEG file; it takes the place of the plan of the same name")
    .option("--name <text>", 'as in "Hall 1, ground floor": an event can have several', "Floor plan")
    .option(
      "--places <file>",
      "a CSV file that says where all its rooms and stands are; without it they stay",
    )
    .option("--write-places <file>", "writes such a file, with all rooms and stands of the event")
    .option("--remove", "takes the plan of this name out")
    .addHelpText(
      "after",
      `
The file of places has a row for each, with the numbers that a drawing program shows:
  Place,X,Y,Width,Height
  Great Hall,60,60,620,400
  A12,710,420,,
They count from the upper left corner, in the pixels of the picture, or in the unit of an SVG's page. Without
a size a place is a point; a row without numbers is on another plan.`,
    )
    .action(async (named: string, picture: string | undefined, options: Options) => {
      const { name, places, writePlaces: newFile, remove = false } = options;
      // Removing allows no picture, places or new list beside it. Otherwise a picture is needed,
      // except when --write-places stands without --places. This is settled before the stored data
      // is opened.
      if (remove ? (picture ?? places ?? newFile) : !picture && (places || !newFile))
        throw new Error(
          remove ? "--remove goes with --name alone" : "Name the picture of the plan: --help says more.",
        );
      await openStoredData();
      const event = findEvent(named);
      if (remove) return removePlan(event, name);
      // The plan comes first, so a list asked for in the same call already has the numbers of the
      // new marks.
      if (picture) await bringPlan(event, picture, name, places);
      if (newFile) writePlaces(event, newFile, name);
    });
}
