/*
 * Puts the poll of one session on a second session too, has both answered, and removes the first
 * session behind the back of its collection. Two runs of the migration must take away the lost
 * instance alone and leave the survey's counts right.
 */
import { removeLostPolls } from "imports/startup/server/migrations/remove-lost-polls";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { currentStore } from "korvessa-platform/store/current";
import { expect, test } from "vitest";

test("the polls of a session that was removed before go, and those that are asked elsewhere stay there", async () => {
  const { communityId, ann: personId } = testEvent();
  const [meetings, surveys] = [getCollection("meetings"), getCollection("surveys")];
  const instances = getCollection("surveys-instances");
  const [gone = "", here = ""] = ["Gone", "Here"].map((name) =>
    meetings.insert({ communityId, name, startsAt: at(1, "09:00"), duration: 30 }),
  );
  const surveyId = instances.findOne({ entityId: gone })?.surveyId ?? "";
  surveys.assignToEntity({
    communityId,
    entityId: here,
    entityCollectionName: "meetings",
    surveysIds: [surveyId],
  });
  const answers = getCollection("surveys-answers");
  for (const { _id: surveyInstanceId } of instances.find({ surveyId }).fetch())
    answers.insert({ communityId, surveyId, surveyInstanceId, personId, answersByAttributeKey: {} });
  // Removing through the table leaves the session's poll instances behind, so that the migration
  // has something to find.
  meetings.table.remove({ _id: gone });
  await removeLostPolls.run(currentStore());
  await removeLostPolls.run(currentStore());
  // One instance came with the session Here, the other by the assignment above.
  expect(instances.find({}).map(({ entityId }) => entityId)).toEqual([here, here]);
  // The survey had two instances with one answer each. One of each remains.
  expect(surveys.findOne(surveyId)).toMatchObject({ entityCount: 1, answersCount: 1 });
});
