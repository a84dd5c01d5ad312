/*
 * Each case gives a hint function a few rows and a mapping from columns to fields, then looks at
 * the items it returns or at the sentences `tellNews` makes of them. Rows are written as objects
 * where only names or single cells matter, and parsed from CSV text where several rows must be
 * weighed together.
 */
import {
  hintAtCalledOff,
  hintAtIds,
  hintAtLetters,
  hintAtPictures,
  hintAtRooms,
  tellNews,
} from "imports/manage/import/hints";
import { convertToJson } from "korvessa-importer/server/adapters/csv/csv-adapter";
import { expect, test } from "vitest";

test.each([
  ["otto.jpg", 1],
  ["www.pictures.example/otto.jpg", 1],
  ["https://pictures.example/otto.jpg", 0],
  ["/uploads/otto", 0],
  ["", 0],
])("a picture at %j brings %i hints", (Portrait, count) => {
  const records = [{ Name: "Otto", Portrait }];
  expect(hintAtPictures(records, { Name: "firstName", Portrait: ["photo"] })).toHaveLength(count);
});

test.each([
  [["Registration ID", "Name"], {}, "people-profiles", ['"Registration ID"']],
  [["sessionId", "Title"], {}, "meetings", ["No column has ids", '"sessionId"']],
  [["Session code", "Title"], {}, "meetings", ["No column has ids", '"Session code"']],
  [["Title", "Paid", "Valid"], {}, "meetings", ["No column has ids"]],
  // So far each session has one booking, and each order one ticket.
  [["Booking ID", "Title"], {}, "meetings", ["No column has ids"]],
  [["Order ID", "Ticket ID"], {}, "people-profiles", ['"Ticket ID"']],
  [["Id", "Order ID"], { Id: "externalId" }, "meetings", []],
  [["Exhibitor ID"], { "Exhibitor ID": "" }, "organizations-profiles", []],
] as const)(
  "of the columns %j with %j, %s are told how to name their ids",
  (columns, mappings, kind, told) => {
    // With a single row each value is unique, so only the wording of the column decides.
    const records = [Object.fromEntries(columns.map((column) => [column, "1"]))];
    const hints = hintAtIds(records, mappings, { collectionName: kind }).flatMap(({ items }) => items);
    expect(hints).toEqual(told.map((text) => expect.stringContaining(text)));
  },
);

// W1 stands twice beside Knots, but equal pairs of id and session are merged first: two pairs, two
// ids, two sessions. R1 and R2 both belong to Ada, which is allowed for people.
test.each([
  [
    "meetings",
    { Session: "name" },
    "Session,Booking ID,Session ID\nKnots,B1,W1\nKnots,B2,W1\nYoga,B3,W2",
    "Session ID",
  ],
  // Ada has registered twice, and her colleague came by one of her orders.
  [
    "people-profiles",
    { Mail: "email" },
    "Mail,Order ID,Registration ID\na@b.example,1,R1\na@b.example,2,R2\nc@b.example,2,R3",
    "Registration ID",
  ],
] as const)(
  "of %s with %j only a column with ids of their own is named",
  async (kind, mappings, text, told) => {
    const hints = hintAtIds(await convertToJson(text), mappings, { collectionName: kind });
    expect(hints.at(-1)?.items).toEqual([expect.stringContaining(`If "${told}" has`)]);
  },
);

test("rows that a filter has hidden are counted, with the option that takes them out", async () => {
  const records = await convertToJson(
    "Name,Ticket status,About\nAda,Cancelled,\nBo,confirmed,Cancelled flights\nCy,cancelled,\nDi,Storniert,",
  );
  const hints = hintAtCalledOff(records);
  expect(tellNews(hints, [])).toEqual([
    expect.stringMatching(/^2 rows say “cancelled” .* --remove "Ticket status=cancelled"\.$/),
    expect.stringMatching(/^1 row says “storniert” .* --remove "Ticket status=storniert"\.$/),
  ]);
  // An item is the criterion without its count, so doubled rows (4 and 2) are no news.
  const told = hints.flatMap(({ items }) => items);
  expect(tellNews(hintAtCalledOff([...records, ...records]), told)).toEqual([]);
});

// "What?ever" is in a title, which is not searched. A plain `name` may end with a question mark,
// so only "?koda" and "??? ??" count there.
test.each([
  [
    { Name: ["firstName", "lastName"], Job: "title" },
    "Name,Job\nNguy?n An,What?ever\n???,\nMia Kova?,\nAda Berg,",
    3,
  ],
  [{ Name: "name" }, "Name\nWhat now?\nReally??\nEt après ?\n?koda\n??? ??", 2],
])("with %j, names that have lost letters are told: %j", async (mappings, text, count) => {
  const [found] = hintAtLetters(await convertToJson(text), mappings);
  expect(found?.items).toHaveLength(count);
});

// Knots has a room in one of its two rows, which places the whole session.
test.each([
  [
    "Name,Start,Room,Speaker\nKnots,9:00,Hall,A\nKnots,9:00,,B\nRopes,10:00,,\nSails,11:00,,",
    ["Ropes", "Sails"],
  ],
  ["Name,Start,Room\nKnots,9:00,\nRopes,10:00,", []],
])("sessions without a room are named where others have one: %j", async (text, names) => {
  const mappings = { Name: "name", Start: "startsAt", Room: "location" };
  expect(hintAtRooms(await convertToJson(text), mappings).flatMap(({ items }) => items)).toEqual(names);
});
