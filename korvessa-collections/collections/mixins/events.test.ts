/*
 * Tests two things about events: which fields of a document a change event may carry, and which
 * metric events a collection writes. The first runs over real collections with made-up secrets;
 * the second builds a small collection from the mixins and follows it through insert, update and
 * removal.
 */
import { chooseFields } from "korvessa-platform/documents/fields";
import { testStore } from "korvessa-platform/store/testing";
import { CommunitiesCollection } from "korvessa-collections/collections/communities/communities";
import { stored } from "korvessa-collections/collections/helpers/stored";
import hooks from "korvessa-collections/collections/mixins/hooks";
import { persistMetricEvent } from "korvessa-collections/collections/mixins/persist-metric-event";
import BuildMetadata from "korvessa-collections/collections/native-apps/build-metadata";
import { SystemEventsCollection } from "korvessa-collections/collections/system-events/system-events";
import { mix } from "korvessa-collections/helpers/mix";
import { Id, schema } from "korvessa-platform/schema/schema";
import { beforeEach, expect, test, vi } from "vitest";

// Each test starts with a test store of its own, so the events counted below stem from that test
// alone.
beforeEach(() => void testStore());

const communityId = "aaaaaaaaaaaaaaaaa";

// Each row holds a collection, a document with secrets, and what must remain. The secrets are
// single letters from a to d, which the pattern below searches for.
test.each([
  [
    CommunitiesCollection,
    {
      name: "Event",
      signUpAccessCode: "a",
      tokenEncryptionKey: "b",
      apiKeys: ["c"],
      imisIntegration: { token: "d" },
    },
    { name: "Event" },
  ],
  [
    BuildMetadata,
    { communityId, customerCredentials: { password: "a" }, pushNotifications: { appId: "b", apiKey: "c" } },
    { communityId },
  ],
])("%# a change event, which any visitor hears, holds no secrets", (collection, document, told) => {
  const stored = { _id: "a", ...document };
  const heard = chooseFields(stored, collection.eventFieldsOf(stored) ?? {});
  expect(heard).toMatchObject(told);
  // Looks for any such letter as a whole JSON string. The lookbehind lets the document's own
  // `_id`, also "a", pass.
  expect(JSON.stringify(heard)).not.toMatch(/"[a-d]"(?<!"_id":"a")/);
});

const visitSchema = schema({ meetingId: Id, communityId: Id, isQuiet: { type: Boolean, optional: true } });

test("what members do is noted for the statistics, unless the collection has its own way", () => {
  const removed = vi.fn();
  const visits = new (mix(
    stored({ name: "visits", schema: visitSchema }),
    hooks,
    persistMetricEvent({
      fields: ["meetingId", "value"],
      // Quiet visits are to leave no event.
      matcher: ({ isQuiet }) => isQuiet !== true,
      getAdditionalData: () => ({ value: 3 }),
      createEventType: "MEMBERSHIP_CREATED",
      changeEventType: "MEMBERSHIP_CHANGED",
      deleteEventType: "PAGE_VIEW",
      deleteCallback: removed,
    }),
  ))();
  // The community's id serves as the meeting's too, as the schema only asks for an id.
  const visit = { meetingId: communityId, communityId };
  const id = visits.insert(visit);
  const quiet = visits.insert({ ...visit, isQuiet: true });
  // Matches both visits, but only the first may be noted, since the other is quiet.
  visits.update({ meetingId: communityId }, { $set: { meetingId: id } }, { multi: true });
  visits.remove(quiet);
  // The array must match in length, so exactly two events are expected: neither the quiet visit
  // nor the removal adds one.
  expect(SystemEventsCollection.find({}).fetch()).toMatchObject([
    { ...visit, type: "MEMBERSHIP_CREATED", value: 3 },
    { meetingId: id, communityId, type: "MEMBERSHIP_CHANGED" },
  ]);
  // The removal goes to the callback in place of a `PAGE_VIEW` event, with the id, the document
  // and the configured field names.
  expect(removed).toHaveBeenCalledExactlyOnceWith(quiet, expect.objectContaining({ _id: quiet }), [
    "meetingId",
    "value",
  ]);
});
