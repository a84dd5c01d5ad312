/*
 * Takes one video through its scheduled stream against a mocked streaming service: the stream is
 * created, moved with the meeting, switched off, and ended again when the file is removed. The
 * service may be reached later than the call that causes it, so the test polls with waitFor. The
 * steps build on what earlier ones have stored, so their order matters.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { outbox } from "korvessa-platform/jobs/outbox";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import {
  disableScheduledStream,
  enableScheduledStream,
  removeAssociatedFiles,
} from "korvessa-collections/helpers/file";
import { streamingService } from "korvessa-collections/helpers/scheduled-stream";
import { expect, test, vi } from "vitest";

test("a video is streamed when its meeting begins, until that is switched off or it is removed", async () => {
  const { communityId } = testEvent();
  outbox.start();
  const livestream = { id: "s", scheduleId: "t", url: "https://streams.example/s" };
  const service = {
    prepareVideo: () => Promise.resolve([]),
    rescheduleAutoplayStream: vi.fn(() => Promise.resolve()),
    getTranscodedAutoplayUrl: () => "https://files.example/talk.mp4",
    createAutoplayStream: vi.fn(() => Promise.resolve(livestream)),
    removeAutoplayStream: vi.fn(() => Promise.resolve()),
  };
  streamingService.provide(service);
  const noHooks = { noHooks: true, validate: false };
  const files = getCollection("files");
  // 61,000 milliseconds are a little over a minute, which the call checked below counts as 2.
  const fileId = files.insert({ communityId, name: "Talk", duration: 61_000 }, noHooks);
  const meetingId = getCollection("meetings").insert(
    { communityId, name: "Talk", startsAt: at(1, "09:00") },
    noHooks,
  );
  files.update(fileId, { $set: { _meetingId: meetingId } }, noHooks);
  const [file, meeting] = [files.findOne(fileId), getCollection("meetings").findOne(meetingId)];
  if (!file || !meeting) throw new Error("Nothing was stored");

  enableScheduledStream({ meeting, file });
  await vi.waitFor(() => expect(files.findOne(fileId)?.livestream).toEqual(livestream));
  expect(service.createAutoplayStream).toHaveBeenCalledWith(
    expect.objectContaining({ name: "Talk", duration: 2, sourceUrl: "https://files.example/talk.mp4" }),
  );
  const startsAt = at(2, "09:00");
  // Written without noHooks, unlike the documents above, since the change of the meeting is what
  // has to move the stream. With 30 minutes from 09:00 it ends at 09:30.
  getCollection("meetings").update(meetingId, { $set: { startsAt, duration: 30 } });
  const endsAt = at(2, "09:30");
  await vi.waitFor(() =>
    expect(service.rescheduleAutoplayStream).toHaveBeenCalledWith({ file: { livestream }, startsAt, endsAt }),
  );
  expect(disableScheduledStream({ _id: fileId, communityId, livestream })).toBe(1);
  expect(files.findOne(fileId)).toMatchObject({ isLivestreamEnabled: false });
  expect(files.findOne(fileId)).not.toHaveProperty("livestream");
  await vi.waitFor(() => expect(service.removeAutoplayStream).toHaveBeenCalledWith({ livestream }));

  // Switching off has taken the livestream from the file, so it is put back for the removal to
  // have one to end; that makes the second call.
  files.update(fileId, { $set: { livestream } }, noHooks);
  removeAssociatedFiles({ filesIds: [fileId], communityId });
  await vi.waitFor(() => expect(service.removeAutoplayStream).toHaveBeenCalledTimes(2));
});
