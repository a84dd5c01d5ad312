/*
 * Checks the export of people by reading it back with the code that imports use. The first test
 * sends a whole community through exportPeople and the CSV adapter and compares every cell; the
 * second takes one picture through the export's mapper and the import's row reader; the third
 * looks at the attendance columns. Records are mostly inserted straight into the tables, and each
 * test makes its own event.
 */
import { convertToJson } from "korvessa-importer/server/adapters/csv/csv-adapter";
import { exportPeople } from "korvessa-importer/server/exporter/export-people";
import { PEOPLE_CUSTOM_FIELDS_MAPPER } from "korvessa-importer/server/exporter/mappers";
import { rowReader } from "korvessa-importer/server/import/row";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { ownFiles } from "korvessa-utilities/lib/files/own-files";
import { range } from "korvessa-vendor/lodash";
import { expect, test } from "vitest";

const collectionName = "people-profiles";

/**
 * Keeps the pieces apart, since the header is expected to be the first of them.
 */
async function partsOf(communityId: string): Promise<readonly string[]> {
  const parts: string[] = [];
  for await (const part of exportPeople(getCollection("communities").findOne(communityId) ?? expect.fail()))
    parts.push(part);
  return parts;
}

test("an import reads the exported people cell for cell", async () => {
  const { communityId } = testEvent();
  const [profiles, labels] = [getCollection(collectionName), getCollection("labels")];
  // The rows are compared as a whole, so any other profile in this community would make the test
  // fail.
  profiles.table.remove({});
  const scope = { communityId, collectionName };
  const labelSetId = getCollection("labels-labelSets").insert({ ...scope, name: "Fields" });
  // Both names hold a separator, which the export has to mark with a backslash.
  const [law, care] = ["Law; Order", "Health, Care"].map((name) =>
    labels.insert({ ...scope, name, labelSetId }),
  );
  const attributes = getCollection("profiles-attributes");
  attributes.table.remove({ communityId });
  // The positions run 3, 2, 1 against the order of insertion, so the header shows that columns are
  // sorted by position. The label attribute has no name and is therefore read by its id.
  for (const [position, attribute] of [
    { name: "about", label: 'Says "hello"', type: "RichText" },
    { label: "Fields", type: "Labels", labelSetId },
    { name: "links", label: "Links", type: "Links" },
  ].entries())
    attributes.table.insert({ _id: `attribute${position}`, ...scope, position: 3 - position, ...attribute });

  // Covers a comma, a line break and quotes within one cell, then a formula, an empty value and
  // plain text.
  const about = ['<p>one, two</p>\n"three"', "=1+1", "", "plain"];
  // At 50 people a time, 120 make batches of 50, 50 and 20, so order across batches is tested too.
  // The last names 1000 to 1119 have equal length, so sorting them as text keeps the order of the
  // indexes. The label ids stand as care, law, yet law is expected first: the order comes from the
  // community's labels, not from the person.
  const people = range(120).map((index) => ({
    _id: `profile${index}`,
    communityId,
    personId: `person${index}`,
    firstName: `Ada ${index}`,
    lastName: String(1000 + index),
    membership: { externalId: `E${index}` },
    ...(index % 5 === 0 && { picture: { url: `https://pictures.example/${index}.jpg` } }),
    about: about[index % 4],
    labelsIds: index % 2 ? [care, law] : [],
    links: index % 3 ? ["https://a.example", "https://b.example"] : [],
  }));
  for (const person of people) profiles.table.insert(person);

  const parts = await partsOf(communityId);
  expect(parts[0]).toBe('"Id","First name","Last name","E-mail","Photo","Links","Fields","Says ""hello"""\n');
  // No table program takes it for a formula; an import reads what it was.
  expect(parts.join("")).toContain(",'=1+1\n");
  // E-mail is empty because no people or users are inserted for these profiles. The formula is
  // expected back without the apostrophe that the export put before it.
  expect(await convertToJson(parts.join(""))).toEqual(
    people.map((person, index) => ({
      Id: `E${index}`,
      "First name": person.firstName,
      "Last name": person.lastName,
      "E-mail": "",
      Photo: index % 5 ? "" : `https://pictures.example/${index}.jpg`,
      Links: person.links.join(","),
      Fields: index % 2 ? "Law\\; Order,Health\\, Care" : "",
      'Says "hello"': person.about,
    })),
  );
});

test("a picture that this server keeps leaves with its host, and comes back without", () => {
  const { communityId } = testEvent();
  getCollection("communities").table.update({ _id: communityId }, { $set: { slug: "fair" } });
  // Read after the update, so that its host is worked out from the new slug.
  const community = getCollection("communities").findOne(communityId) ?? expect.fail();
  const upload = {
    userId: "ann",
    filename: "ann.jpg",
    mimetype: "image/jpeg",
    size: 1,
    createdAt: new Date(),
  };
  // The leading slash is what makes the mapper put the community's host in front.
  const url = `/uploads/${ownFiles.insert(upload)}`;
  const profiles = getCollection(collectionName);
  profiles.table.insert({ _id: "pictured", communityId, picture: { url } });
  const profile = profiles.findOne("pictured") ?? expect.fail();
  const Photo = PEOPLE_CUSTOM_FIELDS_MAPPER["photo"]?.(profile, community);
  expect(Photo).toBe(community.appHost() + url);
  // The mapping leads from the column's header to the field, as an import's settings would.
  const read = rowReader({ communityId, collectionName, mappings: { Photo: "photo" } });
  expect(read({ Photo }).fields).toEqual({ photo: url });
});

test("who was at the event is told by the event's clock, with their sessions and credits", async () => {
  const { communityId } = testEvent();
  // In early March Oslo is one hour ahead of UTC, so 07:41Z is expected as 08:41. The credit flag
  // alone brings both the sessions and the credits column.
  const community = { isEventCheckInEnabled: true, hasMeetingWithCeuCredit: true, timeZone: "Europe/Oslo" };
  getCollection("communities").table.update({ _id: communityId }, { $set: community });
  const membership = { checkedInEventAt: new Date("2027-03-09T07:41:00Z") };
  // The second guest has no check-in, seats or credits, and shows that such cells stay empty.
  for (const [index, given] of [membership, {}].entries())
    getCollection(collectionName).table.insert({
      _id: `guest${index}`,
      communityId,
      personId: `guest${index}`,
      lastName: `Guest ${index}`,
      membership: given,
      ceuCredits: index === 0 ? 1.5 : undefined,
    });
  // The sessions start at 20, 19 and 18 UTC, the reverse of their insertion, so "Knots, for all"
  // before "Sails" proves the sorting by start. Ropes has a seat without a check-in and must not
  // appear.
  for (const [hour, name] of ["Sails", "Knots, for all", "Ropes"].entries()) {
    const meetingId = name.slice(0, 5);
    const startsAt = new Date(Date.UTC(2027, 2, 9, 20 - hour));
    getCollection("meetings").table.insert({ _id: meetingId, communityId, name, startsAt });
    const checkedInAt = name === "Ropes" ? null : startsAt;
    const seat = { _id: meetingId, communityId, meetingId, personId: "guest0", checkedInAt };
    getCollection("meetings-memberships").table.insert(seat);
  }
  const rows = await convertToJson((await partsOf(communityId)).join(""));
  // Looks only at the two guests, whoever else the event may have.
  const guests = rows.filter((row) => String(row["Last name"]).startsWith("Guest"));
  const columns = ["Checked in", "Sessions attended", "Credits earned"];
  expect(guests.map((row) => columns.map((column) => row[column]))).toEqual([
    ["2027-03-09 08:41", "Knots, for all; Sails", "1.5"],
    ["", "", ""],
  ]);
});
