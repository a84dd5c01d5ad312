/*
 * Checks how a reader built from a column mapping turns raw records into fields, emptied fields
 * and labels. The tests take a community from `testEvent`, make a reader with `rowReader` and look
 * at what it gives for a record, or at its refusal to be made. The reader looks up its target
 * fields when it is made, so a test that needs a label set or a profile attribute inserts it
 * beforehand.
 */
import { rowReader } from "korvessa-importer/server/import/row";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { expect, test } from "vitest";

// Flags are compared as trimmed lower-case text, which is why the number 0 counts as "0". A
// less-than sign before a space starts no tag, so that text still gets its line breaks converted,
// after the outer ones are trimmed.
test.each([
  ["membership.isVisible", "Yes", true],
  ["membership.isVisible", 0, false],
  ["membership.isVisible", "TRUE", true],
  ["membership.isVisible", "WAHR", true],
  ["membership.isVisible", "Oui", true],
  ["membership.isVisible", "FALSKT", false],
  ["membership.isVisible", "FAŁSZ", false],
  // The field itself refuses it.
  ["membership.isVisible", "maybe", "maybe"],
  ["gender", "Female ", "female"],
  ["description", "Berths\r\nand 1 < 2 lighthouses\n", "Berths<br/>and 1 < 2 lighthouses"],
  ["description", "<p>Berths\nand ropes</p>", "<p>Berths\nand ropes</p>"],
])("%s is read from %j", (field, cell, value) => {
  const { communityId } = testEvent();
  // The field has to exist in the collection, else `rowReader` throws before any cell is read.
  const collectionName = field === "description" ? "organizations-profiles" : "people-profiles";
  const read = rowReader({ communityId, collectionName, mappings: { Column: field } });
  expect(read({ Column: cell }).fields).toEqual({ [field]: value });
});

// "#AI" is none of the known marks for a missing result, so it stays as a name. The emptied fields
// come in the order of the mapping.
test("what a formula has not found is an empty cell", () => {
  const { communityId } = testEvent();
  const mappings = { Surname: "lastName", Photo: "photo", Name: "firstName" };
  const read = rowReader({ communityId, collectionName: "people-profiles", mappings });
  const { fields, emptied } = read({ Surname: "#N/A", Photo: "#NV", Name: "#AI" });
  expect([fields, emptied]).toEqual([{ firstName: "#AI" }, ["lastName", "photo"]]);
});

// A salutation is skipped only if it is the whole cell and the column itself is called "Title";
// the same "Prof." under "Position" is a job.
test.each([
  [{ Title: "Mr" }, undefined],
  [{ Title: "Prof. Dr." }, undefined],
  [{ Title: "M." }, undefined],
  [{ Title: "Dr. Berg's assistant" }, "Dr. Berg's assistant"],
  [{ Title: "Managing director" }, "Managing director"],
  [{ Position: "Prof." }, "Prof."],
])("the job in %j is %j", (record, job) => {
  const scope = { ...testEvent(), collectionName: "people-profiles" } as const;
  getCollection("profiles-attributes").insert({ ...scope, name: "title", type: "String" });
  const read = rowReader({ ...scope, mappings: { Title: "title", Position: "title" } });
  const { fields, emptied } = read(record);
  // What says nothing takes nothing away: else a list that has brought "Mr" until now would seem to lose all its jobs.
  expect([fields["title"], emptied]).toEqual([job, []]);
});

// The full name is split after all columns are read, so a first name or surname from a column of
// its own is known by then: with "Ana" given, "Garcia Lopez" stays whole as the surname.
test.each([
  [{ Name: "Berg, Ada" }, "Ada", "Berg"],
  [{ Name: " Ada  Berg " }, "Ada", "Berg"],
  [{ Name: "Maria Luisa Berg" }, "Maria Luisa", "Berg"],
  [{ Name: "Jan de Vries" }, "Jan", "de Vries"],
  [{ Name: "Jan / de Vries" }, "Jan", "de Vries"],
  [{ Name: "Ada Berg, PhD" }, "Ada", "Berg, PhD"],
  [{ Name: "Cher" }, "Cher", undefined],
  [{ Name: "" }, undefined, undefined],
  [{ Name: "Garcia Lopez", First: "Ana" }, "Ana", "Garcia Lopez"],
  [{ Name: "Lopez, Ana", Last: "Lopez" }, "Ana", "Lopez"],
  [{ Name: "VIP ticket", First: "Ana", Last: "Lopez" }, "Ana", "Lopez"],
])("the names in %j are read", (record, firstName, lastName) => {
  const mappings = { Name: ["firstName", "lastName"], First: "firstName", Last: "lastName" };
  const { communityId } = testEvent();
  const { fields } = rowReader({ communityId, collectionName: "people-profiles", mappings })(record);
  expect([fields["firstName"], fields["lastName"]]).toEqual([firstName, lastName]);
});

// An end without a time is read as midnight, before a start at 11:00 that day, and is dropped.
// Where one day column serves both, 01:00 after a start at 23:00 moves to the next day, 5 May.
test.each([
  ["DD.MM.YYYY HH:mm", { Day: "04.05.2027", From: "11:00", To: "" }, undefined],
  ["DD.MM.YYYY HH:mm", { Day: "04.05.2027", From: "23:00", To: "01:00" }, "2027-05-05T01:00:00.000Z"],
  ["DD.MM.YYYY HH:mm", { Start: "04.05.2027 11:00", End: "04.05.2027" }, undefined],
  ["h:mm A, M/D/YY", { Start: "9:00 AM, 5/4/27", End: "5/4/27" }, undefined],
  [undefined, { Start: "2027-05-04 11:00", End: "2027-05-04" }, undefined],
])("with the format %j the end in %j is %j", (dateTimeFormat, record, end) => {
  // One mapping serves both layouts, since columns that a record lacks are skipped.
  const mappings = {
    ...{ Day: ["startsAt", "endsAt"], From: "startsAt", To: "endsAt" },
    ...{ Start: "startsAt", End: "endsAt" },
  };
  const { communityId } = testEvent();
  const { fields } = rowReader({ communityId, collectionName: "meetings", mappings, dateTimeFormat })(record);
  // Dropping the end must leave the start in place.
  expect(fields["startsAt"]).toBeInstanceOf(Date);
  expect(fields["endsAt"]).toEqual(end && new Date(end));
});

// Empty pieces, as after a closing semicolon, are dropped. A backslash keeps a mark inside its
// label, and an array is not split at all.
test.each([
  ["Ports;Energy;", ["Ports", "Energy"]],
  ["Ports, Energy", ["Ports", "Energy"]],
  ["Ports\r\nEnergy\n", ["Ports", "Energy"]],
  [String.raw`Health\, Care,Law\; Order`, ["Health, Care", "Law; Order"]],
  [["Law; Order"], ["Law; Order"]],
])("the labels in %j are %j", (Topics, names) => {
  const { communityId } = testEvent();
  const labelSet = { communityId, collectionName: "organizations-profiles", name: "Topics" } as const;
  const id = getCollection("labels-labelSets").insert(labelSet);
  const read = rowReader({ ...labelSet, mappings: { Topics: `labels.${id}` } });
  // The labels are keyed by the bare id of their set, without the "labels." of the mapping.
  expect(read({ Topics }).labels).toEqual({ [id]: names });
});

test("nothing is read in a time zone that there is not", () => {
  const { communityId } = testEvent();
  const reading = { communityId, collectionName: "meetings", mappings: { Starts: "startsAt" } } as const;
  // The zone is checked while the reader is made, if a date is mapped, so no record is needed for
  // it to throw.
  expect(() => rowReader({ ...reading, timeZone: "Europe/Olso" })).toThrow("No Time Zone");
});
