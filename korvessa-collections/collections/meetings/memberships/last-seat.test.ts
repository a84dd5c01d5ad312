import { fork } from "node:child_process";
import { once } from "node:events";
import { getCollection } from "korvessa-platform/collection/registry";
import { bundle } from "korvessa-platform/store/bundle";
import { currentStore } from "korvessa-platform/store/current";
import { placeOf } from "korvessa-platform/store/testing";
import { bookings } from "korvessa-collections/collections/meetings/memberships/testing/book-all";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { expect, onTestFinished, test } from "vitest";

const MANY = 20;

/** Two people book the same on two servers at the same moments. Answers how many bookings were refused. */
async function bookTwice(what: keyof typeof bookings, people: readonly [string, string]): Promise<number> {
  const program = await bundle("korvessa-collections/collections/meetings/memberships/testing/rival.ts");
  const rival = fork(program, [placeOf(currentStore().folder), people[1], what], {
    execArgv: [],
    silent: true,
  });
  onTestFinished(() => void rival.kill("SIGKILL"));
  await once(rival, "message");
  const answer = once(rival, "message");
  const startsAt = Date.now() + 50;
  rival.send(startsAt);
  const refusals = bookings[what](people[0], startsAt);
  const [{ refusals: others }] = await answer;
  return refusals + Number(others);
}

test("the last seat goes to one of two who want it on two servers", async () => {
  const { communityId, ann, bob } = testEvent();
  const meetings = getCollection("meetings");
  for (let number = 0; number < MANY; number++)
    meetings.insert({
      communityId,
      name: `Session ${number}`,
      startsAt: at(1, "09:00"),
      duration: 60,
      capacity: 1,
      enabledForWaitList: number % 2 === 0,
    });
  expect(await bookTwice("seats", [ann, bob])).toBe(MANY / 2);
  for (const { _id: meetingId, enabledForWaitList, membershipsCount } of meetings.find({}).fetch()) {
    const members = getCollection("meetings-memberships").find({ meetingId }).fetch();
    expect(members).toHaveLength(enabledForWaitList ? 2 : 1);
    expect(members.filter(({ isWaitListed }) => !isWaitListed)).toHaveLength(1);
    expect(membershipsCount).toBe(members.length);
  }
});

test("a room goes to one of two who want it on two servers", async () => {
  const { communityId, ann, bob } = testEvent();
  const rooms = getCollection("resources-locations");
  for (let number = 0; number < MANY; number++) rooms.insert({ communityId, name: `Room ${number}` });
  expect(await bookTwice("rooms", [ann, bob])).toBe(MANY);
  expect(rooms.find({}).map(({ bookedPeriods }) => bookedPeriods?.length)).toEqual(Array(MANY).fill(1));
  expect(getCollection("meetings").find({}).count()).toBe(MANY);
});
