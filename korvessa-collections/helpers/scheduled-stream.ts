import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import { outbox } from "korvessa-platform/jobs/outbox";
import type File from "korvessa-collections/models/file";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import fileSchema, { type File as FileFields } from "korvessa-schema/models/file";
import { Id, schema } from "korvessa-platform/schema/schema";
import { Provided } from "korvessa-utilities/common/provided";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Stream = NonNullable<FileFields["livestream"]>;

/** What files need of the services that prepare videos and stream them. Only the outbox calls them. */
export type StreamingService = Readonly<{
  /** Has a video prepared for streaming. Answers the work that has begun, which is followed until it ends. */
  prepareVideo(file: File): Promise<FileFields["workflows"]>;
  /** The address of a video that can be streamed; nothing while there is none. */
  getTranscodedAutoplayUrl(file: File): string | null | undefined;
  createAutoplayStream(
    stream: Readonly<{
      name: string | undefined;
      sourceUrl: string;
      meeting: Meeting;
      /** In minutes. */
      duration: number;
    }>,
  ): Promise<Stream | null | undefined>;
  rescheduleAutoplayStream(
    change: Readonly<{ file: Readonly<{ livestream: Stream }>; startsAt: Date; endsAt: Date }>,
  ): Promise<void>;
  removeAutoplayStream(file: Readonly<{ livestream: Stream }>): Promise<void>;
}>;

/** The module that speaks with the services hands it in when it loads. */
export const streamingService = new Provided<StreamingService>("the streaming service");

const MINUTE = 60_000;
const PREPARE = "prepareStream";
const SCHEDULE = "scheduleStream";
const MOVE = "moveStream";
const REMOVE = "removeStream";

/** Whoever has asked need not wait for the services; what fails is tried again. */
const UNHEARD = { isAwaited: false } as const;

const wanted = schema({ fileId: Id, meetingId: Id });
const video = wanted.pick("fileId");
const leftBehind = fileSchema.pick("livestream");

if (isServer) {
  outbox.define(PREPARE, {
    async run(data) {
      const files = getCollection(COLLECTIONS_NAMES.FILES);
      const file = files.findOne(video.parse(data).fileId);
      if (!file?.isLivestreamEnabled || file.livestream) return;
      const service = streamingService.get();
      if (service.getTranscodedAutoplayUrl(file)) {
        scheduleWithMeeting(file);
        return;
      }
      const workflows = (await service.prepareVideo(file)) ?? [];
      const hasFailed = workflows.length === 0 && { autoplayError: "File failed to transcode" };
      const { _id, communityId } = file;
      files.update(_id, { $set: { workflows, ...hasFailed } }, { communityId });
    },
  });
  outbox.define(SCHEDULE, {
    async run(data) {
      const { fileId, meetingId } = wanted.parse(data);
      const files = getCollection(COLLECTIONS_NAMES.FILES);
      const file = files.findOne(fileId);
      const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId);
      // It may have been switched off or removed meanwhile, or have its stream from a first try.
      if (!file || file.removedAt || file.isLivestreamEnabled === false || file.livestream) return;
      const sourceUrl = streamingService.get().getTranscodedAutoplayUrl(file);
      if (!meeting || !sourceUrl) return;
      const { name, communityId, duration = 0 } = file;
      const minutes = Math.ceil(duration / MINUTE);
      const stream = { name, sourceUrl, meeting, duration: minutes };
      const livestream = await streamingService.get().createAutoplayStream(stream);
      if (livestream) files.update(fileId, { $set: { livestream } }, { communityId });
    },
  });
  outbox.define(MOVE, {
    async run(data) {
      const { fileId, meetingId } = wanted.parse(data);
      const livestream = getCollection(COLLECTIONS_NAMES.FILES).findOne(fileId)?.livestream;
      const { startsAt, _endsAt: endsAt } =
        getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId) ?? {};
      if (livestream && startsAt && endsAt)
        await streamingService.get().rescheduleAutoplayStream({ file: { livestream }, startsAt, endsAt });
    },
  });
  outbox.define(REMOVE, {
    async run(data) {
      const { livestream } = leftBehind.parse(data);
      if (livestream) await streamingService.get().removeAutoplayStream({ livestream });
    },
  });
}

/** Has a video prepared that is to play by itself, and then scheduled. */
export const prepareScheduledStream = ({ _id: fileId }: Pick<File, "_id">): void =>
  outbox.add(PREPARE, { fileId }, UNHEARD);

/** A video that is ready waits for its meeting to begin. */
export function scheduleWithMeeting(file: File): void {
  const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(file._meetingId);
  if (meeting) enableScheduledStream({ meeting, file });
}

/** The videos of a meeting that takes place at another time follow it. */
export function moveScheduledStreams({ _id: meetingId, communityId }: Meeting): void {
  const selector = { _meetingId: meetingId, communityId, livestream: { $exists: true } };
  for (const { _id: fileId } of getCollection(COLLECTIONS_NAMES.FILES).find(selector).documents())
    outbox.add(MOVE, { fileId, meetingId }, UNHEARD);
}

/** Plays a video as if it happened live when the meeting begins. */
export function enableScheduledStream({ meeting, file }: Readonly<{ meeting: Meeting; file: File }>): void {
  outbox.add(SCHEDULE, { fileId: file._id, meetingId: meeting._id }, UNHEARD);
}

/** The video is only a file again. Answers how many files have changed. */
export function disableScheduledStream({
  _id,
  communityId,
  livestream,
}: Pick<File, "_id" | "communityId" | "livestream">): number {
  if (livestream) outbox.add(REMOVE, { livestream }, UNHEARD);
  const modifier = { $unset: { livestream: "" }, $set: { isLivestreamEnabled: false } };
  return getCollection(COLLECTIONS_NAMES.FILES).update(_id, modifier, { communityId, pushToRedis: true });
}

/** Videos that are removed don't play by themselves any more. */
export function endScheduledStreams(filesIds: readonly string[], communityId: string): void {
  const selector = { _id: { $in: filesIds }, communityId, livestream: { $exists: true } };
  for (const file of getCollection(COLLECTIONS_NAMES.FILES).find(selector).fetch())
    disableScheduledStream(file);
}
