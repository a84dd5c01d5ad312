/*
 * Checks that a private note can be read by its author and not by another member of the same
 * community. It builds an event, sets up the private permission rules, stores one note by Ann on a
 * meeting, and then puts the same question to the permissions collection for two people.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import createPermissions from "korvessa-collections/collections/communities/data-creators/defaults/permissions/creator";
import privateRules from "korvessa-collections/collections/communities/data-creators/defaults/permissions/private";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { CRUD, GROUPS, WHEN } from "korvessa-utilities/constants/permissions";
import { expect, test } from "vitest";

test("a note is for whoever has written it", () => {
  const { communityId, ann, bob } = testEvent();
  createPermissions(communityId, privateRules);
  const meetingId = getCollection("meetings").insert({ communityId, name: "Talk" });
  const notes = getCollection("notes");
  const target = notes.findOne(notes.insert({ communityId, personId: ann, meetingId, notes: "Ask him why" }));
  if (!target) throw new Error("There is no note");
  expect(target.getMeeting()?.name).toBe("Talk");

  const mayRead = (personId: string): boolean =>
    getCollection("permissions").can({
      communityId,
      source: getCollection("people-profiles").findOne({ personId, communityId }),
      action: CRUD.READ,
      target,
      options: { when: WHEN.OWNER, group: GROUPS.MEETINGS },
    });
  expect([ann, bob].map(mayRead)).toEqual([true, false]);
  // The note belongs to a meeting that was inserted with no time, and when() answers null for it.
  expect(target.when()).toBeNull();
});
