import { AVENTRI_DATE_TIME_FORMAT } from "korvessa-importer/constants/date-time-formats";
import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import moment from "korvessa-utilities/common/dates";
import { expect, test } from "vitest";

const settings = { accountId: "A", accountKey: "key", eventId: "E7" };

const opening = { sessionid: "1", sessionkey: "open" };
const closing = { sessionid: "2", sessionkey: "close" };

const DETAILS: Readonly<Record<string, object>> = {
  1: {
    ...opening,
    sessiondate: "2030-05-02",
    starttime: "09:00:00",
    endtime: "10:30:00",
    capacity: 40,
    room: { eng: "Hall", fra: "Salle" },
    descriptions: { eng: "Fish & chips" },
    speakers: [{ speakerid: 12 }, { speakerid: 15 }],
  },
  2: { ...closing, sessiondate: "2030-05-03", starttime: "", capacity: "0", speakers: [] },
};

const ANSWERS: Readonly<Record<string, (query: Readonly<Record<string, string>>) => unknown>> = {
  "global/authorize": ({ accountid, key }) =>
    accountid === "A" && key === "key" ? { accesstoken: "T" } : { error: { accesstoken: "Unknown key" } },
  /** 120 attendees, whose list comes in pages. */
  "ereg/listAttendees": ({ offset, limit }) =>
    Array.from({ length: 120 }, (_, index) => ({ attendeeid: String(index) })).slice(
      Number(offset),
      Number(offset) + Number(limit),
    ),
  "ereg/getAttendee": ({ attendeeid }) => ({
    attendeeid,
    responses: [{ fieldname: "fname", response: `Ada ${attendeeid}` }],
    sessions: attendeeid === "3" || attendeeid === "119" ? [opening] : [],
  }),
  "ereg/listSessions": () => [
    { ...opening, name: "Opening" },
    { ...closing, name: "Closing" },
  ],
  "ereg/getSession": ({ sessionid = "" }) => DETAILS[sessionid],
  "ereg/listSpeakers": () => [{ speakerid: 12, fname: "Lee" }],
};

const startAventri = () =>
  startOutsideSystem(({ path, query }) => {
    const name = path.replace("/api/v2/", "").replace(".json", "");
    if (name !== "global/authorize" && (query["accesstoken"] !== "T" || query["eventid"] !== "E7"))
      return { error: { accesstoken: "Access denied" } };
    return ANSWERS[name]?.(query);
  }, "aventri");

test("sessions come with their speakers and those who are booked", async () => {
  const { requests } = await startAventri();
  const afterDate = new Date("2030-01-01T12:00Z");
  const { jsonArray } = await fetchFrom("AVENTRI", "Agenda", { settings, afterDate });
  expect(jsonArray).toEqual([
    {
      name: "Opening",
      externalId: "1open",
      starttime: "2030-05-0209:00:00",
      endtime: "2030-05-0210:30:00",
      capacity: 40,
      room: "Hall",
      descriptions: "<p>Fish &amp; chips</p>",
      "Speaker event external ids": "s-12,s-15",
      "Accepted event external ids": "3,119",
    },
    {
      name: "Closing",
      externalId: "2close",
      starttime: "2030-05-03",
      capacity: null,
      descriptions: "",
      "Speaker event external ids": null,
      "Accepted event external ids": "",
    },
  ]);
  const since = requests.flatMap(({ query }) => query["lastmodified-gt"] ?? []);
  expect(since).toEqual(["1970-01-01 00:00:00", "1970-01-01 00:00:00", "2030-01-01 12:00:00"]);
  const dates = jsonArray.map(({ starttime }) =>
    moment.tz(String(starttime), [AVENTRI_DATE_TIME_FORMAT, moment.ISO_8601], "UTC").toISOString(),
  );
  expect(dates).toEqual(["2030-05-02T09:00:00.000Z", "2030-05-03T00:00:00.000Z"]);
});

test("people are attendees and speakers, under the ids that sessions name", async () => {
  await startAventri();
  const { jsonArray } = await fetchFrom("AVENTRI", "People", { settings, isTest: true });
  expect(jsonArray).toHaveLength(6);
  expect(jsonArray[3]).toMatchObject({ externalId: "3", fname: "Ada 3", eventsIds: ["1open"] });
  expect(jsonArray[5]).toMatchObject({ externalId: "s-12", fname: "Lee" });
});

test("a refusal fails the import, with what the service says", async () => {
  await startAventri();
  const read = fetchFrom("AVENTRI", "Agenda", { settings: { ...settings, accountKey: "old" } });
  await expect(read).rejects.toMatchObject({ detail: "Aventri has refused the request: Unknown key" });
});

test("nobody is passed over when others leave the list while it is read, or the access ends", async () => {
  const attendees = Array.from({ length: 250 }, (_, index) => ({ attendeeid: String(index) }));
  /** Whatever part of them is asked for. */
  const speakers = Array.from({ length: 120 }, (_, index) => ({ speakerid: String(index) }));
  let [token, asked] = [0, 0];
  await startOutsideSystem(({ path, query }) => {
    if (path.endsWith("authorize.json")) return { accesstoken: `T${++token}` };
    if (++asked % 100 === 0) return { error: { accesstoken: "Expired" } };
    const { offset, limit, attendeeid } = query;
    if (attendeeid) return { attendeeid };
    if (!path.endsWith("listAttendees.json")) return speakers;
    // Two of the first page go before the second is asked for, and the last of that one before the third.
    if (Number(offset) === 99 && attendees.length === 250) attendees.splice(4, 2);
    else if (Number(offset) === 198 && attendees.length === 248) attendees.splice(198, 1);
    return attendees.slice(Number(offset), Number(offset) + Number(limit));
  }, "aventri");
  const { jsonArray } = await fetchFrom("AVENTRI", "People", { settings });
  const read = new Set(jsonArray.map(({ externalId }) => externalId));
  expect(attendees.filter(({ attendeeid }) => !read.has(attendeeid))).toEqual([]);
  expect(read.has("s-119")).toBe(true);
});

test("who and what was deleted while its list is read is passed over; another refusal ends it", async () => {
  let lists: string[][] = [];
  await startOutsideSystem(({ path, query }) => {
    if (path.endsWith("authorize.json")) return { accesstoken: "T" };
    if (path.includes("/list")) return lists.shift()?.map((id) => ({ attendeeid: id, sessionid: id }));
    return ["2", "4"].includes(query["sessionid"] ?? query["attendeeid"] ?? "")
      ? { error: { id: "No" } }
      : {};
  }, "aventri");
  const read = () => fetchFrom("AVENTRI", "Agenda", { settings });
  const [all, left] = [
    ["1", "2", "3", "4"],
    ["1", "3"],
  ];
  lists = [all, left, all, left];
  expect((await read()).jsonArray.map(({ externalId }) => externalId)).toEqual(["1", "3"]);
  for (const now of [all, []]) {
    lists = [all, now];
    await expect(read()).rejects.toThrow("refused the request");
  }
});
