/*
 * Runs two feeds, one of people and one of sessions, against a fake outside system and checks
 * which open matters are told after each run. The fake answers from variables that the test
 * reassigns between runs, so each stage changes the data or the clock, imports again and compares
 * the lines. The stages build on each other: what is expected later depends on the runs before, so
 * their order matters.
 */
import { findOpenMatters } from "imports/manage/import/open-matters";
import { hurry } from "korvessa-importer/server/adapters/testing/hurry";
import { startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { runImport } from "korvessa-importer/server/import/run-import";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { expect, onTestFinished, test, vi } from "vitest";

const DAY = 24 * 3_600_000;
/**
 * Ten characters, which cut an ISO time down to its day.
 */
const DATE = "2030-05-02".length;

test("a feed tells whom it has left out, what has failed and what is missing there, until that is settled", async () => {
  vi.spyOn(console, "log").mockReturnValue(undefined);
  // Only Date is faked, so real timers go on running while the test moves the clock by whole days.
  vi.useFakeTimers({ toFake: ["Date"], now: new Date("2030-01-01T12:00Z") });
  onTestFinished(() => void vi.useRealTimers());
  hurry();
  const { communityId } = testEvent();
  const event = getCollection("communities").findOne(communityId);
  if (!event) throw new Error("There is no event");
  let people = [
    { id: "1", firstName: "Ada", email: "ada@example.org" },
    { id: "2", firstName: "Bob", email: "at home" },
  ];
  // Undefined lists everybody, an empty array nobody. Single attendees can still be fetched by id
  // either way.
  let changed: string[] | undefined;
  let sessions = ["Opening", "Panel"];
  await startOutsideSystem(({ path, query }) => {
    const name = path.replace(/.*\/|\.json/g, "");
    if (name === "authorize") return { accesstoken: "t" };
    if (name === "getAttendee") return people.find(({ id }) => id === query["attendeeid"]);
    if (name === "listAttendees")
      return people.filter(({ id }) => changed?.includes(id) ?? true).map(({ id }) => ({ attendeeid: id }));
    if (name === "listSessions") return sessions.map((title) => ({ sessionid: title, name: title }));
    if (name !== "getSession") return [];
    // Each session gets the same day, hour and speaker; nobody in the event has that speaker's id.
    return {
      sessiondate: new Date(event.startsAt ?? 0).toISOString().slice(0, DATE),
      starttime: "09:00:00",
      speakers: [{ speakerid: "7" }],
    };
  }, "aventri");
  const jobs = getCollection("import-jobs");
  const start = (dataModelName: string, mappings: object) => {
    const dataFeedSettings = { accountId: "a", accountKey: "k", eventId: "e" };
    const feedInfo = { name: dataModelName, dataSource: "aventri", active: true, dataFeedSettings };
    const job = { communityId, dataModelName, dataSource: "DataFeed", status: "queued", feedInfo };
    const id = jobs.insert({ ...job, fieldMappings: { mappings } });
    // The job is inserted once and each call runs it again, so later runs meet what earlier ones
    // have left.
    return async () => {
      await runImport(id, { signal: new AbortController().signal });
      const done = jobs.findOne(id);
      return done ? findOpenMatters(done, event).lines.map((line) => line.trim()) : [];
    };
  };
  const importPeople = start("People", {});
  const importAgenda = start("Agenda", { "Speaker event external ids": "people.speaker" });
  // Ada comes in without a word; Bob's row fails for its address, and the reason stands before the
  // row.
  const noAddress = ['1 × "at home" is no e-mail address', "Bob, at home, 2, 2"];
  const stranger = "Left out, since nobody in the event has these ids or addresses: s-7.";
  // Everybody is read twice, since somebody has failed.
  for (let time = 0; time < 2; time++) expect(await importPeople()).toEqual(noAddress);
  expect(await importAgenda()).toEqual([stranger]);
  // An empty answer settles nothing: Bob's failure is still told after twelve further runs, and
  // nobody counts as missing.
  changed = [];
  sessions = ["Panel"];
  for (let time = 0; time < 12; time++) expect(await importPeople()).toEqual(noAddress);
  for (let time = 0; time < 2; time++)
    expect(await importAgenda()).toEqual([stranger, "Not in the list any more, and still here: Opening"]);
  changed = undefined;
  // Bob's address is now valid, which ends his failure, while Ada is gone from the full list.
  people = [{ id: "2", firstName: "Bob", email: "bob@example.org" }];
  vi.setSystemTime(Date.now() + DAY);
  for (let time = 0; time < 2; time++)
    expect(await importPeople()).toEqual(["Not in the list any more, and still here: Ada"]);
  people = [];
  vi.setSystemTime(Date.now() + DAY);
  expect(await importPeople()).toEqual(["Not in the list any more, and still here: Ada, Bob"]);
  people = [{ id: "1", firstName: "Ada", email: "ada@example.org" }];
  sessions = ["Opening", "Panel"];
  // With Ada listed again and Bob's profile removed, neither is both absent from the list and
  // present in the event.
  getCollection("people-profiles").remove({ communityId, firstName: "Bob" });
  vi.setSystemTime(Date.now() + DAY);
  expect(await importPeople()).toEqual([]);
  expect(await importAgenda()).toEqual([stranger]);
});
