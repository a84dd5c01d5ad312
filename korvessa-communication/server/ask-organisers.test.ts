/*
 * Moves the end of one test event about, runs askOrganisers after each move and counts what has
 * been sent.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { settings } from "korvessa-platform/settings";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { askOrganisers } from "korvessa-communication/server/ask-organisers";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { expect, test } from "vitest";

const DAY = 86_400_000;

test("the administrators of an event are asked once how it was, while they remember it", () => {
  const { communityId, ann, sent } = testEvent();
  const noHooks = { noHooks: true };
  getCollection("people-profiles").update(
    { personId: ann },
    { $set: { "membership.isAdmin": true } },
    noHooks,
  );
  // Gives the total sent so far and not what this call added, so the order of the calls matters.
  const askAfter = (days: number): number => {
    const endsAt = new Date(Date.now() - days * DAY);
    getCollection("communities").update(communityId, { $set: { endsAt, hasLaunched: true } }, noHooks);
    askOrganisers();
    return sent().length;
  };
  // Two days is within the time for asking, but no address of a survey is set yet.
  expect(askAfter(2)).toBe(0);
  Object.assign(settings.public, { addresses: { eventSurvey: "https://survey.example" } });
  // Half a day is too soon and 100 days too late; 2 days sends the survey, and at 3 days the total
  // stays 1 because it was sent before.
  expect([0.5, 100, 2, 3].map(askAfter)).toEqual([0, 0, 1, 1]);
  expect(
    getCollection("communication-campaigns").findOne({
      name: SYSTEM_CAMPAIGNS.SEND_ADMIN_END_OF_EVENT_SURVEY,
      status: "queued",
    }),
  ).toMatchObject({
    audienceList: [getCollection("people").findOne(ann)?.userId],
    notificationData: { route: { customUrl: "https://survey.example" } },
  });
});
