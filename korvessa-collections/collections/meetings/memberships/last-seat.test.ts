/*
 * Lets two processes book in the same store at the same moment and checks that seats and rooms are
 * given out exactly once. The test process forks a rival, waits until it is ready, sends it a
 * common start time and then works through its own bookings. Refusals from both sides are added
 * up, and afterwards the stored meetings, members and counts are compared with the one outcome
 * that is allowed.
 */
import { fork } from "node:child_process";
import { once } from "node:events";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { bundle } from "korvessa-platform/store/bundle";
import { currentStore } from "korvessa-platform/store/current";
import { placeOf } from "korvessa-platform/store/testing";
import { bookings } from "korvessa-collections/collections/meetings/memberships/testing/book-all";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { times } from "korvessa-vendor/lodash";
import { expect, onTestFinished, test } from "vitest";

const MANY = 20;

type Booking = readonly [what: keyof typeof bookings, people: readonly string[]];

/** People book on two servers at the same moments. Answers how many bookings were refused. */
async function bookAtOnce([what, people]: Booking, [whatThere, peopleThere]: Booking): Promise<number> {
  // The rival is bundled first, since it is forked without any Node options.
  const program = await bundle("korvessa-collections/collections/meetings/memberships/testing/rival.ts");
  const rival = fork(program, [placeOf(currentStore().folder), whatThere, ...peopleThere], {
    execArgv: [],
    silent: true,
  });
  // Also runs when the test fails, so no child process is left behind.
  onTestFinished(() => void rival.kill("SIGKILL"));
  // The first message says that the rival is up. A start time fixed before that could pass while
  // it is still loading.
  await once(rival, "message");
  // Has to listen before the bookings below: they run without giving way, and the answer may
  // arrive as soon as they end.
  const answer = once(rival, "message");
  // Leaves 50 ms for the message to reach the rival before both begin.
  const startsAt = Date.now() + 50;
  rival.send(startsAt);
  const refusals = bookings[what](people, startsAt);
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
  // In the 10 meetings with a wait list the second person waits; in the other 10 they are refused,
  // which makes 10 refusals.
  expect(await bookAtOnce(["seats", [ann]], ["seats", [bob]])).toBe(MANY / 2);
  for (const { _id: meetingId, enabledForWaitList, membershipsCount } of meetings.find({}).fetch()) {
    const members = getCollection("meetings-memberships").find({ meetingId }).fetch();
    expect(members).toHaveLength(enabledForWaitList ? 2 : 1);
    expect(members.filter(({ isWaitListed }) => !isWaitListed)).toHaveLength(1);
    // The count includes whoever waits: 2 with a wait list, 1 without.
    expect(membershipsCount).toBe(members.length);
  }
});

test("while three leave on one server and five come on another, each free seat goes to who waits longest", async () => {
  const { communityId, ann, bob, eve } = testEvent();
  const [seated, coming] = [[ann, bob, eve], times(5, () => randomId())];
  const meetings = getCollection("meetings");
  const memberships = getCollection("meetings-memberships");
  for (let number = 0; number < MANY; number++) {
    const room = { capacity: 3, enabledForWaitList: true };
    const time = { startsAt: at(1, "09:00"), duration: 60 };
    const meetingId = meetings.insert({ communityId, name: `Session ${number}`, ...time, ...room });
    // Three people fill the three seats, so whoever comes has to wait until somebody leaves.
    for (const personId of seated) memberships.insert({ communityId, meetingId, personId });
  }
  expect(await bookAtOnce(["seats", coming], ["leaving", seated])).toBe(0);
  for (const { _id: meetingId, membershipsCount, waitListCount } of meetings.find({}).fetch()) {
    const members = memberships.find({ meetingId }).fetch();
    const hasSeat = coming.map((id) => members.some((each) => each.personId === id && !each.isWaitListed));
    // Three seats become free for five people, and the first three in the order of booking have
    // them, however the two processes interleave. The other two make up the wait list.
    expect(hasSeat).toEqual([true, true, true, false, false]);
    expect([members.length, membershipsCount, waitListCount]).toEqual([5, 5, 2]);
  }
});

test("a room goes to one of two who want it on two servers", async () => {
  const { communityId, ann, bob } = testEvent();
  const rooms = getCollection("resources-locations");
  for (let number = 0; number < MANY; number++)
    rooms.insert({ communityId, name: `Room ${number}`, isReservable: true });
  // Both sides want each of the 20 rooms, so one of two is refused every time: 20 refusals, and 20
  // meetings that stay.
  expect(await bookAtOnce(["rooms", [ann, randomId()]], ["rooms", [bob, randomId()]])).toBe(MANY);
  expect(rooms.find({}).map(({ bookedPeriods }) => bookedPeriods?.length)).toEqual(Array(MANY).fill(1));
  expect(getCollection("meetings").find({}).count()).toBe(MANY);
});
