import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { expect, test } from "vitest";

const settings = { username: "ada", password: "secret", siteName: "congress", ignoreLeftZeros: true };
const authorization = `Basic ${Buffer.from("ada:secret").toString("base64")}`;

const format = (data: string) => ({
  sessionDetail: [
    { name: "Level", data: "2" },
    { name: "Session Format", data },
  ],
});

const session = [
  {
    sessId: 1,
    title: "<b>Hearts</b> &amp; lungs",
    sessionHosts: { sessionHost: { email: "kim@example.org", memberId: "000123" } },
    sessionDate: "2030-05-02",
    sessionStartTime: "09:00",
    sessionEndTime: "10:30:00",
    sessionLocation: { room: "Hall" },
    body: { section: { text: "<p>Welcome</p>" } },
    sessionDetails: format("Meeting"),
  },
  {
    sessId: 2,
    sessionTitle: "Closing",
    sessionHosts: { sessionHost: [{ memberId: 45 }, { memberId: "0" }] },
    sessionTrackOwners: { sessionTrackOwner: [{ email: "lee@example.org" }] },
    sessionDate: { year: 2030, month: 5, day: 3 },
    sessionStartTime: { hour: 14, minute: 5 },
    sessionDetails: format("Webinar"),
  },
  { sessId: 3 },
];

const startScholarOne = (answer: object = { session }) =>
  startOutsideSystem(({ path, query, headers }) => {
    if (headers["authorization"] !== authorization) throw new Refusal(401);
    return path === "/sessions" && query["site_name"] === "congress" ? answer : {};
  }, "scholarOne");

test("sessions come with their hosts, times and format", async () => {
  const { requests } = await startScholarOne();
  const afterDate = new Date("2030-01-31T15:30Z");
  const { jsonArray } = await fetchFrom("SCHOLAR_ONE", "Agenda Parents", { settings, afterDate });
  expect(jsonArray).toMatchObject([
    {
      Id: 1,
      Title: "Hearts & lungs",
      Hosts: ["kim@example.org"],
      "Host Member Ids": ["123"],
      TrackOwners: [],
      "Start Time": "05/02/2030 09:00:00",
      "End Time": "05/02/2030 10:30:00",
      Room: "Hall",
      Body: "<p>Welcome</p>",
      IsWebinar: false,
      "Enable ZEMOL mode": true,
    },
    {
      Title: "Closing",
      Hosts: [],
      "Host Member Ids": ["45", ""],
      TrackOwners: ["lee@example.org"],
      "Start Time": "05/03/2030 14:05:00",
      IsWebinar: true,
      "Enable ZEMOL mode": true,
    },
    { Hosts: [], "Host Member Ids": [], IsWebinar: false, "Enable ZEMOL mode": false },
  ]);
  expect(requests[0]?.query).toMatchObject({ from_time: "01/31/2030 15:30:00" });
});

test("a refused login or an answer without sessions fails the import", async () => {
  await startScholarOne({ error: "Busy" });
  const read = (password: string) =>
    fetchFrom("SCHOLAR_ONE", "Agenda Parents", { settings: { ...settings, password } });
  await expect(read("old")).rejects.toThrow("401");
  await expect(read("secret")).rejects.toThrow("Unreadable Answer");
});
