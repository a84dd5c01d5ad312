/*
 * Tells bob the same kind of news from two authors, one who takes part in the event and one whose
 * id belongs to nobody. After two runs of the migration, only the first author's words may be left
 * in the logs and notifications.
 */
import { forgetWhoHasLeft } from "imports/startup/server/migrations/forget-who-has-left";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { currentStore } from "korvessa-platform/store/current";
import { expect, test } from "vitest";

test("what others were told of people who had left before names them no more", async () => {
  const { communityId, ann, bob } = testEvent();
  const put = (name: string, fields: object): string => {
    const _id = randomId();
    getCollection(name).table.insert({ communityId, ...fields, _id });
    return _id;
  };
  // Builds the whole chain from message to campaign, run and log. The log knows only its run and
  // the notification only its campaign, so the author can be found just by following these ids
  // back to the message.
  const tell = (authorId: string, content: string): void => {
    const messageId = put("messages", { authorId, recipientsIds: [bob], body: content });
    const campaignId = put("communication-campaigns", { notificationData: { messageId } });
    const campaignRunId = put("communication-campaignRuns", { campaignId });
    put("communication-campaignRunLogs", { campaignRunId, sentEmailContent: { summary: content } });
    put("notifications", { recipientPersonId: bob, campaignData: { campaignId, content } });
  };
  tell(ann, "Here");
  tell("nobody", "Gone");
  await forgetWhoHasLeft.run(currentStore());
  await forgetWhoHasLeft.run(currentStore());
  // Documents without the field add nothing, so it does not matter here whether the migration
  // removes the document or only the field.
  const left = (name: string, field: string) =>
    getCollection(name)
      .table.find({ selector: {} })
      .flatMap((document) => document[field] ?? []);
  expect(left("communication-campaignRunLogs", "sentEmailContent")).toEqual([{ summary: "Here" }]);
  expect(left("notifications", "campaignData")).toMatchObject([{ content: "Here" }]);
});
