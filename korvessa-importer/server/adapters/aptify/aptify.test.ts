import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { expect, test } from "vitest";

const ids = (name: string, ...values: number[]) => values.map((value) => ({ [name]: value }));

const PARTICIPANTS: Readonly<Record<string, object[]>> = {
  1: [ids("AttendeeID", 10, 11, 12, 13, 14, 15), ids("SpeakerID", 11)],
  2: [ids("AttendeeID", 10, 99), []],
};

const startAptify = (meetings = ids("MeetingID", 1, 2)) =>
  startOutsideSystem(({ method, path, body, query, headers }) => {
    if (method === "POST")
      return path.endsWith("/Login/SQLNeedsInputWithContainer") && body === "username=ada&password=p%26ss"
        ? { TokenId: "T" }
        : {};
    if (headers["aptifyauthorization"] !== "SQLNeedsInputWithContainer T") throw new Refusal(401);
    if (path === "/api/DataObjects/spGetCalendarOfEventsET__c") return { results: meetings };
    if (path === "/api/DataObjects/spGetEventParticipantsET__c")
      return { results: PARTICIPANTS[query["MeetingID"] ?? ""] };
    return { results: [query["PersonID"] === "99" ? [] : [{ ID: Number(query["PersonID"]) }]] };
  });

const read = (root: string, isTest = false, password = "p&ss") =>
  fetchFrom("APTIFY", "People", { settings: { baseUrl: `${root}/api`, username: "ada", password }, isTest });

test("attendees come before speakers, once for each meeting; who has no profile is left out", async () => {
  const { root } = await startAptify();
  const { jsonArray } = await read(root);
  expect(jsonArray).toEqual([
    ...[10, 11, 12, 13, 14, 15, 10].map((ID) => ({ ID, isSpeaker: false })),
    { ID: 11, isSpeaker: true },
  ]);
});

test("a trial asks for the first meeting and five people of each kind", async () => {
  const { root, requests } = await startAptify();
  expect((await read(root, true)).jsonArray).toHaveLength(6);
  expect(requests.flatMap(({ query }) => query["MeetingID"] ?? [])).toEqual(["1"]);
});

test("no meetings have no people; a refused login fails the import", async () => {
  const { root } = await startAptify([]);
  expect((await read(root)).jsonArray).toEqual([]);
  await expect(read(root, false, "old")).rejects.toThrow("Authentication token failed");
});
