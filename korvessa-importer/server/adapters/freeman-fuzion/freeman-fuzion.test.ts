/*
 * Runs the agenda and people fetchers against a server started by the test, which answers with
 * fixed pages and refuses a request whose signature or event id is wrong. The adapter sends its
 * paging state in headers, so the recorded requests show how it moved from page to page and which
 * signature it used. The last test covers the ways in which an import fails.
 */
import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { hmac } from "korvessa-vendor/crypto";
import { expect, test } from "vitest";

const settings = { apiKey: "app", apiSecret: "secret", eventId: "e7" };

/**
 * Has an `organization` but no `company`, and a `shoe_size` that the adapter does not copy. The
 * people test thus shows both the fallback and the choice of columns.
 */
const speaker = {
  custom_speaker_id: "S1",
  first_name: "Lee",
  organization: "Acme",
  disclosure_text: "None",
  shoe_size: 43,
};
const session = (id: string) => ({
  fuzion_session_id: id,
  session_name: `Session ${id}`,
  track: "A",
  speakers: [speaker],
  secret_note: "x",
});
const attendee = { fuzion_attendee_id: "A1", contact: { first_name: "Ada", company: "Engines", age: 36 } };

/**
 * The first page of sessions names the state that leads to the second. The second names none,
 * which ends the reading.
 */
const PAGES: Readonly<Record<string, readonly object[]>> = {
  "/v1/event-sessions": [
    { payload: [session("1"), session("2")], page_state: "next" },
    { payload: [session("3")] },
  ],
  "/v1/attendees": [{ payload: [attendee] }],
};

/** Checks the signature as the platform does. */
const startFuzion = () =>
  startOutsideSystem(({ path, headers }) => {
    const { request_timestamp: time = "", partner_app_key: key = "" } = headers;
    const signature = hmac("sha256", `127.0.0.1${path}|GET|${time}|${key}`, settings.apiSecret, "base64");
    if (headers["partner_app_signature"] !== signature || headers["fuzion_event_id"] !== "e7")
      throw new Refusal(403, "Wrong signature");
    return PAGES[path]?.[headers["page_state"] === "next" ? 1 : 0];
  }, "fuzion");

test("sessions come from all pages, under one signature", async () => {
  const { requests } = await startFuzion();
  const { jsonArray, rawData } = await fetchFrom("FREEMAN_FUZION", "Agenda", { settings });
  expect(jsonArray.map(({ id }) => id)).toEqual(["1", "2", "3"]);
  expect(jsonArray[0]).toEqual({ id: "1", session_name: "Session 1", track: "A", speakerIds: ["S1"] });
  expect(JSON.parse(rawData)).toHaveLength(3);
  // The second page is asked for well within a minute, so the time and the signature of the first
  // are used again.
  const [first, second] = requests.map(({ headers }) => headers);
  expect(first).toMatchObject({ page_size: "1000" });
  // On the first page the state is undefined, and the header is left out rather than sent empty.
  expect(first).not.toHaveProperty("page_state");
  expect(second).toMatchObject({
    page_state: "next",
    request_timestamp: first?.["request_timestamp"],
    partner_app_signature: first?.["partner_app_signature"],
  });
});

test("people are those who attend, and those who speak, once for each session", async () => {
  await startFuzion();
  const { jsonArray } = await fetchFrom("FREEMAN_FUZION", "People", { settings });
  // The speaker's `organization` has become the `company`. Lee speaks in three sessions and is
  // therefore expected three times.
  const lee = { id: "S1", first_name: "Lee", company: "Acme", disclosure_text: "None", ribbons: "Speaker" };
  expect(jsonArray).toEqual([
    { id: "A1", first_name: "Ada", company: "Engines", ribbons: "Attendee" },
    ...[lee, lee, lee],
  ]);
});

test("a trial reads one small page", async () => {
  const { requests } = await startFuzion();
  await fetchFrom("FREEMAN_FUZION", "Agenda", { settings, isTest: true });
  // One entry means one request, although the first page names a further one.
  expect(requests.map(({ headers }) => headers["page_size"])).toEqual(["5"]);
});

test("missing settings, a wrong secret, an empty answer and a list that goes in circles fail the import", async () => {
  const read = (given: object) =>
    fetchFrom("FREEMAN_FUZION", "Agenda", { settings: { ...settings, ...given } });
  const { requests } = await startFuzion();
  await expect(read({ apiSecret: undefined })).rejects.toMatchObject({
    detail: expect.stringContaining(`"apiSecret" is missing`),
  });
  // The settings are checked before anything is sent.
  expect(requests).toEqual([]);
  await expect(read({ apiSecret: "old" })).rejects.toMatchObject({
    detail: expect.stringContaining("Wrong signature"),
  });
  // An answer of `null` is an error here, not an empty list.
  await startOutsideSystem(() => null, "fuzion");
  await expect(read({})).rejects.toThrow("Unable to parse the received body list.");
  // Each page names the same next state, so the paging would not end by itself. It has to give up
  // with an error.
  await startOutsideSystem(() => ({ payload: [], page_state: "same" }), "fuzion");
  await expect(read({})).rejects.toMatchObject({ detail: expect.stringContaining("more pages") });
});
