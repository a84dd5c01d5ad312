/*
 * Follows a host's stored start link through getExternalWebinarUrlData, which in the browser swaps
 * it for the application's own address.
 */
import { Cache } from "korvessa-platform/cache/cache";
import { getCollection } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { randomId } from "korvessa-platform/random";
import "korvessa-collections/collections";
import { expect, test } from "vitest";

test("a host starts the meeting through the application, since the stored link is too old by then", () => {
  keepDocumentsIn(new Cache());
  const [_id, communityId, meetingId, role] = [randomId(), randomId(), randomId(), randomId()];
  // Some stored startUrl is needed: without one the method has nothing to replace and returns an
  // undefined url.
  const externalWebinar = { startUrl: "https://video.example/s/1" };
  getCollection("meetings-roles").table.insert({ _id: role, communityId, enabledForWebinarHost: true });
  // With no externalWebinar the meeting does not count as started, hence isStarting in the result.
  getCollection("meetings").table.insert({ _id: meetingId, communityId });
  const memberships = getCollection("meetings-memberships");
  memberships.table.insert({ _id, communityId, meetingId, rolesIds: [role], externalWebinar });
  expect(memberships.findOne(_id)?.getExternalWebinarUrlData()).toEqual({
    url: `${location.origin}/zoom/join?id=${_id}&s=1`,
    isStarting: true,
  });
});
