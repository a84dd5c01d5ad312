/*
 * Measures whether adding a member gets slower as a meeting grows. It fills a temporary store with
 * a meeting of 5,000 members and an empty one, adds the same people to both and divides the times.
 * Each round gives one ratio, and the result is their median.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { getCollection } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { median } from "korvessa-platform/testing/measuring";
import { randomId } from "korvessa-platform/random";
import { openStore } from "korvessa-platform/store/store";
import "korvessa-collections/collections";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { times } from "korvessa-vendor/lodash";

const CROWD = 5000;
const ROUNDS = 40;
/**
 * Each round uses 10 people of its own, 400 in all 40 rounds, so nobody is added twice to the same
 * meeting.
 */
const TURN = 10;

/** An event with a session that is on the agendas of thousands, and one that nobody has found yet. */
function fillStore() {
  const communityId = randomId();
  const rolesIds = [randomId()];
  getCollection("communities").table.insert({ _id: communityId, timeZone: "Europe/Berlin" });
  const role = { _id: rolesIds[0] ?? "", communityId, key: ROLES_KEYS.ATTENDEE, isSystem: true };
  getCollection("meetings-roles").table.insert(role);
  const addPerson = (): string => {
    const personId = randomId();
    getCollection("people").table.insert({ _id: personId, userId: personId });
    getCollection("people-profiles").table.insert({ _id: randomId(), personId, communityId, membership: {} });
    return personId;
  };
  const addMeeting = (members: number): string => {
    const meetingId = randomId();
    // There is room for 10,000, and at most 5,400 come, so nobody has to wait. The count is
    // written by hand, to match the members put straight into the table below.
    const capacity = { capacity: 2 * CROWD, enabledForWaitList: true, membershipsCount: members };
    getCollection("meetings").table.insert({ _id: meetingId, communityId, name: "Keynote", ...capacity });
    for (const personId of times(members, addPerson)) {
      const membership = { _id: randomId(), meetingId, personId, communityId, rolesIds };
      getCollection("meetings-memberships").table.insert(membership);
    }
    return meetingId;
  };
  return {
    communityId,
    crowded: addMeeting(CROWD),
    quiet: addMeeting(0),
    people: times(ROUNDS * TURN, addPerson),
  };
}

export const benches = [
  {
    name: "a membership with all that follows from it, among 5,000 members ÷ among none",
    goal: 1.2,
    atMost: true,
    async measure(): Promise<number> {
      const folder = mkdtempSync(join(tmpdir(), "korvessa-bench-"));
      const store = openStore({ folder });
      keepDocumentsIn(store);
      // The whole crowd is written in one transaction, before any time is taken.
      const { communityId, crowded, quiet, people } = store.atomic(fillStore);
      const time = (meetingId: string, members: readonly string[]): number => {
        const begin = performance.now();
        for (const personId of members)
          getCollection("meetings-memberships").insert({ meetingId, personId, communityId });
        return performance.now() - begin;
      };
      const ratios = times(ROUNDS, (round) => {
        // Round 3 takes the people from 30 to 39.
        const members = people.slice(round * TURN, (round + 1) * TURN);
        // Who comes second finds the profiles at hand, so they take turns.
        if (round % 2 === 0) return time(crowded, members) / time(quiet, members);
        // In odd rounds the empty meeting goes first. In even ones the crowded one does, since the
        // left side of a division is evaluated first.
        const alone = time(quiet, members);
        return time(crowded, members) / alone;
      });
      await store.close();
      // The store has to be closed before its folder is deleted.
      rmSync(folder, { recursive: true });
      // A few rounds that were disturbed hardly move a median, as they would an average.
      return median(ratios);
    },
  },
];
