/*
 * Runs the AI Evolution adapters against a small event site started for the test and compares the
 * records that come out. Each test goes through read, which starts a fresh site, points the
 * settings at its root and returns the fetched result with the requests received. The fixtures
 * have lists, single objects and empty strings in the place of a list, so that all three shapes
 * are covered.
 */
import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { settings as applicationSettings } from "korvessa-platform/settings";
import { expect, test } from "vitest";

const speakers = {
  speaker: [
    { id: "1", email: "ada@example.org" },
    { id: "2", email: "lee@example.org" },
  ],
};
const ABSTRACT = "https://abstracts.example/a/1";
/**
 * The capitals in .PDF show that endings are compared without regard to case. The a.pptx in the
 * same list is expected neither in fileURLs nor in videoURLs.
 */
const [HANDOUT, VIDEO] = ["https://files.example/HANDOUT.PDF", "https://files.example/talk.mp4"];

/**
 * S1 has a list of speakers, P1 a bare object and Closing an empty string; the expected speakerIds
 * are "1,2", "1" and null.
 */
const sessions = [
  {
    code: "S1",
    title: "Opening",
    startson: "2030-05-02 09:00:00",
    endson: "soon",
    speakers,
    planner: "Kim",
    presentations: {
      presentation: [
        {
          code: "P1",
          title: "Answers",
          categories: { category: [{ name: "Live Q&A" }, { name: "Health" }] },
          speakers: { speaker: speakers.speaker[0] },
        },
        { title: "Film", documents: [ABSTRACT, HANDOUT, VIDEO, "https://files.example/a.pptx"].join(",") },
      ],
    },
  },
  { title: "Closing", speakers: "" },
];

/**
 * Baker's fax of 0 has to survive while the empty city becomes null, so a zero counts as known.
 */
const attendees = [
  { lastName: "Baker", email: "", email1: "b@example.org", title2: "Dr", role: "Chair", city: "", fax: 0 },
  {
    lastName: "Cook",
    insertedon: "2030-01-31T08:05:00-05:00",
    role2: "Guest",
    company: "Acme",
    address1: "Main St",
  },
  { lastName: "3M", email: "m@example.org" },
];

const startAiEvolution = () =>
  startOutsideSystem(({ query: { method, apiKey, lastNameInitialStart: letter = "" } }) => {
    if (apiKey !== "key") throw new Refusal(403);
    if (method === "getEvents") return { rst: { events: { event: sessions } } };
    // Only the last name is lowered, so the letter has to be asked for in lower case.
    const found = attendees.filter(({ lastName }) => lastName.toLowerCase().startsWith(letter));
    // Nobody found means an empty string in place of the object. Only b and c find somebody here,
    // so 24 of the 26 letters get it.
    return { rst: { attendees: found.length > 0 ? { attendee: found } : "" } };
  });

async function read(model: "Agenda Parents" | "Agenda" | "People", given: object = {}) {
  const { root, requests } = await startAiEvolution();
  const settings = { eventWebsite: root, apiKey: "key", activityID: "12" };
  const community = { timeZone: "America/New_York" };
  return { ...(await fetchFrom("AIEVOLUTION", model, { settings, community, ...given })), requests };
}

test("parent sessions become webinars at the event's time", async () => {
  const { jsonArray, requests } = await read("Agenda Parents", { afterDate: new Date("2030-01-01T00:00Z") });
  // In May New York is four hours behind UTC, hence the -04:00; "soon" is no date and comes back
  // unchanged.
  expect(jsonArray).toEqual([
    {
      code: "S1",
      title: "Opening",
      startson: "2030-05-02T09:00:00-04:00",
      endson: "soon",
      speakerIds: "1,2",
      speakerEmails: "ada@example.org,lee@example.org",
      capacity: 500,
      "zemlo mode": "Webinar",
      "enabled for zemlo": true,
      "title description": "S1 - Opening",
    },
    expect.objectContaining({ "title description": "Closing", speakerIds: null, speakerEmails: null }),
  ]);
  expect(requests[0]?.query).toMatchObject({ activityID: "12", modifiedOnAfter: "2030-01-01T00:00:00Z" });
});

test("presentations are live when they answer questions, else videos, with their files by kind", async () => {
  Object.assign(applicationSettings.public, { addresses: { abstracts: "https://abstracts.example/" } });
  const { jsonArray } = await read("Agenda");
  expect(jsonArray).toMatchObject([
    {
      speakerIds: "1",
      "zemlo mode": "Meeting",
      "enabled for zemlo": true,
      "enabled for virtual videos": false,
      capacity: 300,
      fileURLs: "",
    },
    {
      "zemlo mode": null,
      "enabled for zemlo": false,
      "enabled for virtual videos": true,
      capacity: null,
      abstractURL: ABSTRACT,
      fileURLs: HANDOUT,
      videoURLs: VIDEO,
    },
  ]);
});

test("attendees are asked for letter by letter, and keep the first that is known of each detail", async () => {
  const { jsonArray, requests } = await read("People");
  // Comparing the joined letters checks their order as well as their number.
  expect(requests.map(({ query }) => query["lastNameInitialEnd"]).join("")).toBe(
    "abcdefghijklmnopqrstuvwxyz",
  );
  expect(jsonArray).toMatchObject([
    {
      lastName: "Baker",
      email: "b@example.org",
      title: "Dr",
      roles: "Chair,",
      city: null,
      fax: 0,
      address: null,
    },
    {
      lastName: "Cook",
      insertedon: "01/31/2030 08:05:00",
      roles: ",Guest",
      company: "Acme",
      address: "Main St",
    },
  ]);
  expect(jsonArray[0]).not.toHaveProperty("email1");
  // A trial makes two requests instead of 26.
  expect((await read("People", { isTest: true })).requests).toHaveLength(2);
});
