/*
 * Drives the Eventbrite import against an imitated service with three linked pages of two
 * attendees each. The tests cover the order and shape of the records, the single page of a trial,
 * and the ways in which an import must fail as a whole instead of returning a part.
 */
import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { encrypt } from "korvessa-utilities/common/secrets";
import { expect, test } from "vitest";

const settings = { eventId: "77" };
/**
 * The token is stored encrypted, while the service below accepts only the plain `key`, so these
 * tests also cover its decryption.
 */
const community = { eventbriteIntegration: { authToken: encrypt("key") } };

/**
 * One attendee with the special cases together: a cost that is null, an empty answer, a work
 * address without a state, and barcodes, which must not show up in the record.
 */
const ada = {
  id: "1",
  ticket_class_name: "Gold",
  barcodes: [{ barcode: "x" }],
  costs: { base_price: { currency: "USD", major_value: "25.00", value: 2500 }, tax: null },
  profile: {
    first_name: "Ada",
    email: "ada@example.org",
    addresses: { work: { city: "London", address_1: "Main St", address_2: "2nd floor" } },
  },
  answers: [
    { question: "Any allergies?", answer: "Nuts" },
    { question: "T-shirt", answer: "" },
  ],
};

/** Three pages of which each names the next one. */
const startEventbrite = () =>
  startOutsideSystem(({ path, query }) => {
    if (path !== "/v3/events/77/attendees" || query["token"] !== "key") throw new Refusal(401);
    // The first request names no continuation and counts as page 1. Page 3 is the last, as `page <
    // 3` no longer holds there.
    const page = Number(query["continuation"] ?? 1);
    const attendees = page === 1 ? [ada, { id: "2", profile: {} }] : [{ id: `${page}a` }, { id: `${page}b` }];
    return { attendees, pagination: { has_more_items: page < 3, continuation: String(page + 1) } };
  }, "eventbrite");

test("all who have registered are read, the last page first", async () => {
  await startEventbrite();
  const { jsonArray, rawData } = await fetchFrom("EVENTBRITE", "People", { settings, community });
  // The pages stand in reverse, but the two attendees of each page keep their order.
  expect(jsonArray.map(({ id }) => id)).toEqual(["3a", "3b", "2a", "2b", "1", "2"]);
  expect(jsonArray[4]).toEqual({
    id: "1",
    ticketClassName: "Gold",
    basePrice: "USD 25.00",
    firstName: "Ada",
    email: "ada@example.org",
    workCity: "London",
    workAddress1: "Main St",
    workAddress2: "2nd floor",
    workState: null,
    "Any allergies?": "Nuts",
    "T-shirt": null,
  });
  // Even an empty profile yields these two columns, as null; other absent values leave no column.
  expect(jsonArray[5]).toEqual({ id: "2", workAddress2: null, workState: null });
  expect(JSON.parse(rawData)).toHaveLength(3);
});

test("a trial reads one page", async () => {
  const { requests } = await startEventbrite();
  const { jsonArray } = await fetchFrom("EVENTBRITE", "People", { settings, community, isTest: true });
  // Page 1 announces more pages, and still there is no second request.
  expect([jsonArray.length, requests.length]).toEqual([2, 1]);
});

test("without a connection, with a refused token, or when a page is missing, nothing is imported", async () => {
  const { requests } = await startEventbrite();
  const read = (given: object) => fetchFrom("EVENTBRITE", "People", { settings, community, ...given });
  await expect(read({ community: {} })).rejects.toThrow("Not Connected");
  // The missing connection is noticed before anything is sent.
  expect(requests).toEqual([]);
  await expect(read({ community: { eventbriteIntegration: { authToken: "old" } } })).rejects.toThrow("401");
  await startOutsideSystem(({ query }) => {
    // Page 1 is in order and page 2 has no attendees list: what was read before must not be
    // imported alone.
    if (query["continuation"]) return { error: "BUSY" };
    return { attendees: [ada], pagination: { has_more_items: true, continuation: "2" } };
  }, "eventbrite");
  await expect(read({})).rejects.toMatchObject({ detail: expect.stringContaining("BUSY") });
  // More items are announced without a continuation, so there is no way to ask for them, and
  // stopping quietly would lose them.
  await startOutsideSystem(() => ({ attendees: [], pagination: { has_more_items: true } }), "eventbrite");
  await expect(read({})).rejects.toMatchObject({ detail: expect.stringContaining("more pages") });
});
