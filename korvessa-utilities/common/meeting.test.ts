/*
 * Checks small pure helpers with plain objects in place of records: how a person's name is
 * written, which labels are kept, what a meeting is called and who is kept from its content.
 */
import { getMeetingTypeLabel, shouldRestrictContentAccess } from "korvessa-utilities/common/meeting";
import { conformSimilarLabels, formatFullNameWithCredentials } from "korvessa-utilities/common/people";
import { expect, test } from "vitest";

test.each([
  [{ lastName: "Lovelace" }, "Lovelace"],
  [{ firstName: "Ada", lastName: "Lovelace", credentials: "PhD" }, "Ada Lovelace, PhD"],
  [{ firstName: "Ada", formattedFullName: "Lovelace, Ada", credentials: "PhD" }, "Lovelace, Ada, PhD"],
  [{ credentials: "PhD" }, ""],
])("%o is written %s", (person, name) => {
  expect(formatFullNameWithCredentials(person)).toBe(name);
});

test("labels that look the same are shown once", () => {
  // The index becomes the `_id`, so the two red labels differ in nothing else; the later one is
  // dropped and the first two stay.
  const labels = ["red", "blue", "red"].map((color, _id) => ({ _id, name: "VIP", color }));
  expect(conformSimilarLabels(labels)).toEqual(labels.slice(0, 2));
});

// The rows follow the order of the checks: talk now beats poster, and poster beats the rest. A
// video mode counts only with `enabledForZEMLO`, so `WEBINAR` without it stays "Pre-recorded".
test.each([
  [{ isTalkNow: true, isPoster: true }, true, "Talk Now"],
  [{ isPoster: true }, true, "Poster & Pre-recorded"],
  [{ isPoster: true, enabledForZEMLO: true }, true, "Poster"],
  [{ isPoster: true }, false, "Poster"],
  [{ enabledForZEMLO: true, meetingZEMLOMode: "WEBINAR" as const }, true, "Webinar"],
  [{ meetingZEMLOMode: "WEBINAR" as const }, true, "Pre-recorded"],
  [{}, false, "Trade Show"],
])("the meeting %o, virtual: %s, is labelled %s", (meeting, isVirtual, label) => {
  expect(getMeetingTypeLabel({ ...meeting, isVirtual: () => isVirtual })).toBe(label);
});

test("what a meeting leaves behind is for its members while they may see it", () => {
  const community = { restrictContentAfterMeeting: true };
  const member = (canSee: boolean) => ({ canAccessPostMeetingContent: () => canSee });
  expect(shouldRestrictContentAccess({ community })).toBe(true);
  expect(shouldRestrictContentAccess({ community: {} })).toBe(false);
  // A membership decides alone: it opens content that the community restricts, and in the next
  // line closes it without any community.
  expect(shouldRestrictContentAccess({ community, membership: member(true) })).toBe(false);
  expect(shouldRestrictContentAccess({ membership: member(false) })).toBe(true);
});
