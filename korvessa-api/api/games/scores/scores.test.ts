/*
 * Tests the score methods through connected clients, with scores stored at chosen ages. The order
 * matters: the first question comes before any score exists, and later counts include all that
 * were stored until then.
 */
import { afterAll, expect, test } from "vitest";
import "korvessa-api/api/games/scores/grouped-by-activity";
import "korvessa-api/api/games/scores/last";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const event = await TestEvent.start();
afterAll(() => event.stop());

const { communityId, people } = event;
const { profileId } = people.member;
/**
 * `more` is spread last, so it can replace the profile or activity.
 */
const score = (points: number, secondsAgo: number, more: object = {}) =>
  event.store(COLLECTIONS_NAMES.GAMES_SCORES, {
    communityId,
    profileId,
    activity: "JOIN_MEETING",
    points,
    createdAt: new Date(Date.now() - 1000 * secondsAgo),
    ...more,
  });

test("members hear of what they have earned lately, also when they ask again at once", async () => {
  const client = await event.connect("member");
  const last = async (argument = {}) => {
    const { result } = await client.call("games#scores/last", { communityId, ...argument });
    return Array.isArray(result) ? result.map((one) => Object(one).points) : result;
  };
  // Asking before anything is stored shows that an empty answer is not kept for the next call.
  expect(await last()).toEqual([]);
  // A minute old, so outside the ten seconds, yet still counted by activity below.
  score(1, 60);
  // 2 points are 6 seconds old and 7 points are 1 second old: more points means newer.
  for (const points of [2, 3, 4, 5, 6, 7]) score(points, 8 - points);
  score(9, 0, { profileId: people.otherMember.profileId, activity: "ANSWER_SURVEY" });
  // Six scores are recent enough; the limit of five cuts off the 2.
  expect(await last()).toEqual([7, 6, 5, 4, 3]);
  // 7 and 6 are 1 and 2 seconds old; 5, at 3 seconds, is too old.
  expect(await last({ since: new Date(Date.now() - 2500) })).toEqual([7, 6]);

  const grouped = await client.call("games#scores/groupedByActivity", { communityId });
  // The old score and the six recent ones; the other member's survey is missing.
  expect(grouped["result"]).toEqual({ JOIN_MEETING: { count: 7 } });
  // Without a profile in this community the list is empty, and no error is raised.
  const stranger = await event.connect("memberElsewhere");
  expect(await stranger.call("games#scores/last", { communityId })).toMatchObject({ result: [] });
});
