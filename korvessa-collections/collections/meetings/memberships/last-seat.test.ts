import { fork } from "node:child_process";
import { once } from "node:events";
import { getCollection } from "korvessa-platform/collection/registry";
import { currentTables } from "korvessa-platform/collection/tables";
import { bundle } from "korvessa-platform/store/bundle";
import { Store } from "korvessa-platform/store/store";
import { bookAll } from "korvessa-collections/collections/meetings/memberships/testing/book-all";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { expect, onTestFinished, test } from "vitest";

const MEETINGS = 60;

test("the last seat goes to one of two who want it on two servers", { timeout: 120_000 }, async () => {
  const { communityId, ann, bob } = testEvent();
  const store = currentTables();
  if (!(store instanceof Store)) throw new Error("There is no store");
  const program = await bundle("korvessa-collections/collections/meetings/memberships/testing/rival.ts");
  const meetings = getCollection("meetings");
  for (let number = 0; number < MEETINGS; number++)
    meetings.insert({
      communityId,
      name: `Session ${number}`,
      startsAt: at(1, "09:00"),
      duration: 60,
      capacity: 1,
      enabledForWaitList: number % 2 === 0,
    });

  const rival = fork(program, [store.options.folder, bob], { execArgv: [] });
  onTestFinished(() => void rival.kill("SIGKILL"));
  await once(rival, "message");
  const answer = once(rival, "message");
  const startsAt = Date.now() + 50;
  rival.send(startsAt);
  const refusals = bookAll(ann, startsAt);
  const [{ refusals: others }] = await answer;
  expect(refusals + others).toBe(MEETINGS / 2);

  for (const { _id: meetingId, enabledForWaitList, membershipsCount } of meetings.find({}).fetch()) {
    const members = getCollection("meetings-memberships").find({ meetingId }).fetch();
    expect(members).toHaveLength(enabledForWaitList ? 2 : 1);
    expect(members.filter(({ isWaitListed }) => !isWaitListed)).toHaveLength(1);
    expect(membershipsCount).toBe(members.length);
  }
});
