/*
 * Runs the floor-plan command and its neighbours against stored data, from an empty list of places
 * to a plan that is copied and removed. The tests share one event, "fair", and build on each
 * other: the second needs the plan that the first has stored, and the third copies it. They have
 * to run in this order.
 */
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { openCommands } from "imports/manage/testing";
import { selectReadable } from "korvessa-api/utils/access/readable";
import { Viewer } from "korvessa-api/utils/access/viewer";
import { createPages } from "korvessa-collections/templates/defaults/create-pages";
import { getCollection } from "korvessa-platform/collection/registry";
import { ownFiles } from "korvessa-utilities/lib/files/own-files";
import { expect, test } from "vitest";

const { folder, manage } = openCommands();

function write(name: string, text: string): string {
  const file = join(folder, name);
  writeFileSync(file, text);
  return file;
}

const create = (slug: string, ...more: string[]) =>
  manage(
    ...["create-event", "--account", "Harbour", "--name", slug, "--slug", slug, "--email", "a@example.org"],
    ...["--starts", "2027-05-04", "--ends", "2027-05-06", ...more],
  );

/**
 * The fail throws, so a slug that matches nothing ends the test here instead of handing on
 * undefined.
 */
const eventOf = (slug: string) => getCollection("communities").findOne({ slug }) ?? expect.fail();

/** The marks of an event, by the names of their places. */
const marksOf = (slug: string) =>
  Object.fromEntries(
    getCollection("maps-features")
      .find({ communityId: eventOf(slug)._id })
      .map((mark) => [mark.getLocation()?.name, mark.coordinates]),
  );

const drawing = (width: number, height: number) => `<svg viewBox="0 0 ${width} ${height}"/>`;

test("a plan comes with the places of a file, and stays what it is when its picture comes anew", async () => {
  await create("fair");
  const communityId = eventOf("fair")._id;
  const locations = getCollection("resources-locations");
  // Inserted out of order on purpose: the list below has A2 before A10, so numbers in names are
  // compared as numbers.
  for (const name of ["A10", "A2", "Great Hall", "Bar"]) locations.insert({ communityId, name });
  // Somebody has typed where they live, for a private meeting.
  locations.insert({ communityId, name: "Room 12 at my hotel", isManaged: false });
  const list = join(folder, "places.csv");
  await manage("floor-plan", "fair", "--write-places", list);
  // The first row is the heading, and the empty text at the end comes from the last line break.
  // The hotel room is missing because it is not managed.
  expect(readFileSync(list, "utf8").split("\r\n").slice(1)).toEqual([
    "A2,,,,",
    "A10,,,,",
    "Bar,,,,",
    "Great Hall,,,,",
    "",
  ]);
  // The list exists by now, and it is not written over.
  await expect(manage("floor-plan", "fair", "--write-places", list)).rejects.toThrow("EEXIST");

  // Semicolons part the cells here, so "20,5" is 20.5. The rows also hold a name in other
  // capitals, a box that ends at 90 + 20 = 110 on a width of 100, an unknown stand, a word for a
  // number and a second A2.
  const places = write(
    "filled.csv",
    "Place;X;Y;Width;Height\nA2;10;20,5;30;10\ngreat hall;50;60\nA10;90;0;20;5\nA11;1;1\nBar;left;1\nA2;1;1",
  );
  const answer = await manage("floor-plan", "fair", write("hall.svg", drawing(100, 80)), "--places", places);
  expect(answer).toMatch("with 2 places. It measures 100 × 80.");
  for (const line of [/exhibitors name them: A11$/m, /outside of the picture: A10$/m, /no box: Bar$/m])
    expect(answer).toMatch(line);
  expect(answer).toMatch(/first row counts: A2\nOn no plan yet: A10, Bar$/);
  // Points are [y, x], counted from the bottom in tenths of a unit. A2 begins at y 20.5 on a
  // height of 80, so its top is (80 - 20.5) × 10 = 595, and its bottom, 10 lower, is 495.
  const marks = {
    A2: [
      [595, 100],
      [595, 400],
      [495, 400],
      [495, 100],
    ],
    "Great Hall": [[200, 500]],
  };
  expect(marksOf("fair")).toEqual(marks);

  const [plan] = getCollection("maps").find({ communityId }).fetch();
  const former = plan?.getOverlayImage();
  await manage("floor-plan", "fair", write("larger.svg", drawing(200, 160)));
  // Twice the size doubles the marks: [200, 500] becomes [400, 1000].
  expect(marksOf("fair")["Great Hall"]).toEqual([[400, 1000]]);
  expect(
    getCollection("maps")
      .find({ communityId })
      .map(({ _id }) => _id),
  ).toEqual([plan?._id]);
  // The former picture's record is gone, while its file is marked as left.
  expect(getCollection("images").find({ _id: former?._id }).count()).toBe(0);
  expect(ownFiles.findOne(former?.url.split("/").at(-1) ?? "")?.leftAt).toBeDefined();
  // At half the width, the former height of 160 would be 80, not 100, so the marks cannot be
  // carried over.
  await expect(manage("floor-plan", "fair", write("other.svg", drawing(100, 100)))).rejects.toThrow(
    "another shape",
  );
  // The path is changed to one that does not exist yet, since a list goes into a new file only.
  await manage("floor-plan", "fair", "--write-places", write("again", "").replace("again", "again.csv"));
  // The numbers come back in the size of the present picture: A2 was given as 10, 20.5, 30 and 10,
  // and has doubled with it.
  expect(readFileSync(join(folder, "again.csv"), "utf8")).toMatch("A2,20,41,60,20\r\nA10,,,,");
  // The same numbers, and a picture with ten times as many pixels.
  const large = write("large.svg", drawing(1000, 800));
  expect(await manage("floor-plan", "fair", large, "--places", places)).toMatch("upper left quarter");
});

test("an agenda that calls a room otherwise hears once that it is on no plan", async () => {
  const agenda = write("agenda.csv", "Id,Name,Start,Location\n1,Opening,2027-05-04 09:00,Main Hall");
  const bring = () => manage("import", "fair", agenda, "--as", "agenda");
  // The first import adds Main Hall, which has no mark. At the second it was already unmarked
  // beforehand, so nothing is said.
  expect(await bring()).toMatch("On no floor plan: Main Hall.");
  expect(await bring()).not.toMatch("floor plan");
});

test("visitors see plans where they read the agenda, and an event that is copied has them too", async () => {
  const visitorsPlans = (slug: string) => {
    const { _id: communityId, accountId } = eventOf(slug);
    // A viewer without a person stands for a visitor who is not signed in.
    return selectReadable(new Viewer({ communityId, accountId }, null), "maps", { selector: {} }).count();
  };
  expect(visitorsPlans("fair")).toBe(1);
  await manage("update-event", "fair", "--access", "PRIVATE");
  expect(visitorsPlans("fair")).toBe(0);
  await manage("update-event", "fair", "--access", "SEMI_PRIVATE");
  expect(visitorsPlans("fair")).toBe(1);

  await createPages(eventOf("fair"));
  await create("next", "--copy-from", "fair");
  // Equal marks alone would not show that the copy has places of its own; the location looked up
  // below has to belong to "next".
  expect(marksOf("next")).toEqual(marksOf("fair"));
  expect(visitorsPlans("next")).toBe(1);
  const { locationId } = getCollection("maps-features").findOne({ communityId: eventOf("next")._id }) ?? {};
  expect(getCollection("resources-locations").findOne(locationId ?? "")).toMatchObject({
    communityId: eventOf("next")._id,
    isMapped: true,
  });

  await expect(manage("floor-plan", "fair", "--remove", "--name", "Hall")).rejects.toThrow(
    'only: "Floor plan"',
  );
  await manage("floor-plan", "fair", "--remove");
  // The marks go with their plan, and the copy in the other event keeps its own.
  expect([marksOf("fair"), visitorsPlans("fair")]).toEqual([{}, 0]);
  expect(visitorsPlans("next")).toBe(1);
});
