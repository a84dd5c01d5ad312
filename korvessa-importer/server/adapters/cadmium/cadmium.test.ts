/*
 * Runs the three Cadmium feeds from end to end against a simulated service and compares the
 * records that come out. Each test first starts the service with lists keyed by service method,
 * then reads through fetchFrom, which has to come second because it needs something to answer it.
 * Where it matters what was asked for, the recorded queries are checked as well as the records.
 * Most expectations use toMatchObject, so fields that they don't name may hold anything.
 */
import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { expect, test } from "vitest";

const presenter = (id: number, role = "Speaker") => ({
  PresenterID: id,
  PresenterEmail: `${id}@example.org`,
  PresenterFirstName: "Ada",
  PresenterLastName: `No. ${id}`,
  PresentationRosterRole: role,
});

/** Answers "1-400" with the first 400 items of a list. */
const startCadmium = (lists: Readonly<Record<string, readonly object[]>>) =>
  startOutsideSystem(({ query }) => {
    // Both spellings are taken because the paged requests send apiKey and method, while the
    // silvent helper sends APIKey and Method. A request without a range gets up to 9999 items.
    const { apiKey, APIKey, method, Method, Between = "1-9999" } = query;
    if ((apiKey ?? APIKey) !== "key") throw new Refusal(403);
    // Positions count from 1 and include both ends: "400-799" becomes slice(399, 799), which is
    // 400 items. "0-4" would start at -1, so it is raised to 0 and gives the first four.
    const [first = 0, last] = Between.split("-").map(Number);
    // A method without a list answers null, which the import has to read as no items.
    return lists[method ?? Method ?? ""]?.slice(Math.max(first - 1, 0), last) ?? null;
  }, "cadmium");

test("lists come in pages, of which a trial reads one", async () => {
  const presentations = Array.from({ length: 800 }, (_, id) => ({ PresentationID: id }));
  const { requests } = await startCadmium({ getPresentationsWithPresenters: presentations });
  const read = (given: object) =>
    fetchFrom("CADMIUM_QUENDAL", "Agenda", { settings: { apiToken: "key" }, ...given });
  // Month 0 is January. The request goes back one day, so the 31st at 15:30 is expected as the
  // 30th at 15:30.
  const afterDate = new Date(2030, 0, 31, 15, 30);
  expect((await read({ afterDate })).jsonArray).toHaveLength(800);
  expect((await read({ isTest: true })).jsonArray).toHaveLength(20);
  // Each page begins with the last item of the page before. The 800 items thus arrive as 400, 400
  // and 2, and the two repeats must not be counted in the result. The short third page ends the
  // reading.
  expect(requests.map(({ query }) => [query["Between"], query["BeginDate"]])).toEqual([
    ...["1-400", "400-799", "799-1198"].map((range) => [range, "2030-01-30T15:30:00"]),
    ["1-20", undefined],
  ]);
});

test("without a key, with a refused one, or when the answer is no list, the import fails", async () => {
  await startCadmium({});
  const read = (settings: Readonly<Record<string, string>>) =>
    fetchFrom("CADMIUM_PELMORA", "Agenda", { settings });
  // Fails in apiKeyOf, before a request is made.
  await expect(read({})).rejects.toThrow("Missing Settings");
  await expect(read({ apiToken: "old" })).rejects.toThrow("403");
  // From here on the answer is an object, which is neither null nor a list, so readItems refuses
  // it.
  await startOutsideSystem(() => ({ error: "Closed" }), "cadmium");
  await expect(read({ apiToken: "key" })).rejects.toThrow("Unreadable Answer");
});

test("pelmora's sessions gather who takes part in their presentations", async () => {
  const session = (PresentationID: string, CourseName: string, more: object = {}) => ({
    PresentationID,
    CourseName,
    Presentationcehours: "1.5",
    ...more,
  });
  const { requests } = await startCadmium({
    getPresentationsWithPresenters: [
      session("1", "Plenary Session", {
        TrackName: "Heart, Lung",
        CustomPresField52: "Welcome",
        CustomPresField53: "<ul><li>One</li></ul>",
        Presenters: [presenter(1, "Moderator"), presenter(2)],
      }),
      session("2", "Scientific Session", {
        CustomPresField28: "1",
        Presenters: [presenter(2), presenter(3)],
      }),
      session("3", "Scientific Session", { CustomPresField50: "80", TrackName: `${"x".repeat(98)}, y` }),
      session("4", "Poster Session A"),
      session("5", "Study Group", { CustomPresField50: "80" }),
      session("6", "Plenary Session", { SessionBuilderCode: "HM" }),
    ],
    getUploads: [
      { PresentationID: "1", UploadPath: "a.pdf", UploadFileExtension: ".pdf" },
      { PresentationID: "1", UploadPath: "a.pptx", UploadFileExtension: ".pptx" },
    ],
  });
  // The afterDate is given to show that it has no effect on this feed: neither request may carry a
  // BeginDate.
  const given = { settings: { apiKey: "key" }, afterDate: new Date() };
  const { jsonArray } = await fetchFrom("CADMIUM_PELMORA", "Agenda", given);
  // A session without its presentations, which may not have changed, would be held as something else.
  expect(requests.map(({ query }) => query["BeginDate"])).toEqual([undefined, undefined]);
  const webinar = { "Enabled for ZEMLO": true, "Meeting Zemlo Mode": "Webinar" };
  // Five of the six sessions come out, as the code "HM" hides the last. Session 2 names session 1
  // as its parent, so session 1 gathers presenters 1, 2 and 3, with 2 listed once, while session 2
  // loses its credit and its video. Session 3 has neither parent nor children and falls through to
  // a webinar with its own capacity of 80. Session 5 also sends 80 but gets 300, because
  // gatherings have a fixed capacity.
  expect(jsonArray).toMatchObject([
    {
      ...webinar,
      Capacity: 500,
      CEUCredit: "1.5",
      PrimaryTopic: "Heart\\, Lung",
      SpeakerEmail: "2@example.org,3@example.org",
      ModeratorEmail: "1@example.org",
      ExternalFiles: ["a.pdf"],
      LearningObjectives: expect.stringContaining(
        '<li class="list-item-node normal-paragraph-node">One</li>',
      ),
      Description: expect.stringMatching(/^<div style="text-align: left;">Welcome<br\/>.*this page/),
    },
    { ParentID: "1", CEUCredit: null, "Enabled for ZEMLO": false, "Meeting Zemlo Mode": null, Capacity: 0 },
    { ...webinar, Capacity: "80", PrimaryTopic: "x".repeat(98), Description: "" },
    { "Poster session": true, "Enabled for ZEMLO": false, "Enabled for virtual videos": true },
    { "Poster session": true, "Meeting Zemlo Mode": "Meeting", Capacity: 300 },
  ]);
});

test("quendal's presentations are sessions, and posters with their authors", async () => {
  await startCadmium({
    getPresentationsWithPresenters: [
      {
        PresentationID: 7,
        PresentationTitle: "Hearts",
        PresentationDate: "05/02/2030",
        PresentationTimeEnd: "15:00:00",
        PresentationDateTimeStart: "5/2/2030 2:00:00 PM",
        LearningObjective2: "Two",
        LearningObjective10: "Ten",
        Presenters: [{ ...presenter(1), PresenterSuffix: "PhD", PresenterCity: "London" }, presenter(2)],
      },
    ],
    getUploads: [
      { PresentationID: "7", UploadPath: "a.pdf" },
      { PresentationID: "7", UploadPath: "b.pdf" },
    ],
  });
  const given = { settings: { apiToken: "key" } };
  // The start is rewritten from its combined field, while the end has none and is put together
  // from the day and PresentationTimeEnd. Objective 10 follows 2 by number, and the gaps between
  // them leave no empty items.
  expect((await fetchFrom("CADMIUM_QUENDAL", "Agenda", given)).jsonArray).toMatchObject([
    {
      Name: "Hearts",
      SessionStartDateTime: "05/02/2030 14:00:00",
      SessionEndDateTime: "05/02/2030 15:00:00",
      LearningObjectives: "<ol><li>Two</li><li>Ten</li></ol>",
      "Speaker Emails": "1@example.org,2@example.org",
    },
  ]);
  // The spaces at the ends are expected: empty parts of an author are still joined. The numeric id
  // 7 finds the uploads filed under the text "7", and the first of them wins.
  expect((await fetchFrom("CADMIUM_QUENDAL", "Organizations", given)).jsonArray).toMatchObject([
    { ExternalID: 7, Authors: "Ada No. 1 - PhD - London <br>Ada No. 2  ", PosterFile: "a.pdf" },
  ]);
});

test("silvent's presentations keep their own fields, its speakers are as they are sent", async () => {
  const speakers = [presenter(1), presenter(2)];
  const { requests } = await startCadmium({
    getPresenters: speakers,
    getPresentationsWithPresenters: [
      {
        PresentationDateTimeStart: "2030-05-02T09:00:00",
        LearningObjective1: " One ",
        LearningObjective2: "",
        PresentationCreditsCME: "2",
        capacity: 30,
        Presenters: speakers,
      },
      { Presenters: null },
    ],
  });
  const given = { settings: { apiKey: "key" } };
  const { jsonArray } = await fetchFrom("CADMIUM_SILVENT", "Agenda", given);
  // The first presentation's own capacity of 30 replaces the default, which the second one keeps.
  // Null presenters and missing objectives become empty texts.
  expect(jsonArray).toMatchObject([
    {
      startsAt: "05/02/2030 09:00:00",
      speakersIds: "1,2",
      learningObjectivesBullets: "<p><span>&#8226</span> One<br></p>",
      credits: "2",
      capacity: 30,
    },
    { speakersEmails: "", learningObjectivesBullets: "", capacity: 500 },
  ]);
  expect(jsonArray[0]).not.toHaveProperty("Presenters");
  expect((await fetchFrom("CADMIUM_SILVENT", "People", { ...given, isTest: true })).jsonArray).toEqual(
    speakers,
  );
  // The full run sends no range at all; only the trial does.
  expect(requests.map(({ query }) => query["Between"])).toEqual([undefined, "0-4"]);
});
