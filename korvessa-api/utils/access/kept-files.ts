import type Meeting from "korvessa-collections/models/meetings/meeting";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { now } from "korvessa-platform/reactivity/now";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILE_TYPES } from "korvessa-utilities/constants/files";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { uniq } from "korvessa-vendor/lodash";
import { valuesNamedIn } from "./named-values";
import type { Condition } from "./rules";
import { SharedAnswer } from "./shared-answer";
import { textsOf } from "./viewer";

/*
 * Sessions can keep their videos until they begin, and communities what a session has left behind for those who took
 * part in it. What is worked out here is the same for all readers: a crowd that waits for a start asks once.
 */

const { COMMUNITIES, FILES, MEETINGS, MEETINGS_MEMBERSHIPS, MEETINGS_ROLES, ORGANIZATIONS } =
  COLLECTIONS_NAMES;

const MINUTE = 60_000;

/** Pages show videos at the very start. They get them in the minute before. */
const released = (): Date => new Date(now().getTime() + MINUTE);

const isAhead = ({ releaseVideoOnStart, isPrivate, startsAt }: Meeting): boolean =>
  Boolean(releaseVideoOnStart && !isPrivate && startsAt && startsAt > released());

/** Whether a community has what is left behind for those alone who took part. */
const isForParticipants = new SharedAnswer((communityId: string) =>
  getCollection(COMMUNITIES)
    .find({ _id: communityId, restrictContentAfterMeeting: true }, { fields: { _id: 1 } })
    .documents()
    .some(Boolean),
);

const WHEN = {
  filesIds: 1,
  isPrivate: 1,
  releaseVideoOnStart: 1,
  startsAt: 1,
  hasStartTime: 1,
  duration: 1,
  _endsAt: 1,
} as const;

type Question = Readonly<{ communityId: string; ids: readonly string[] }>;

/** A file, and the sessions that keep it: those ahead for who presents them, the others for who took part. */
type Kept = Readonly<{ fileId: string; ahead: readonly string[]; over: readonly string[] }>;

const keptFiles = new SharedAnswer(({ communityId, ids: asked }: Question): readonly Kept[] => {
  if (asked.length === 0) return [];
  const listing = { filesIds: { $in: asked }, removedAt: null };
  const meetings = getCollection(MEETINGS)
    .find({ communityId, ...listing }, { fields: WHEN })
    .fetch();
  const isEndKept = isForParticipants.of(communityId);
  // The end is noticed with the minute.
  if (isEndKept) now();
  const ahead = new Set(meetings.filter(isAhead));
  const over = new Set(meetings.filter((meeting) => isEndKept && meeting.hasEnded()));
  if (ahead.size + over.size === 0) return [];

  const places = new Map<string, Meeting[]>();
  for (const meeting of meetings)
    for (const id of meeting.filesIds ?? []) places.set(id, [...(places.get(id) ?? []), meeting]);
  const ofBooths = new Set(textsOf(ORGANIZATIONS, listing, "filesIds"));
  const own = { _id: { $in: asked.filter((id) => places.has(id) && !ofBooths.has(id)) }, communityId };
  const files = getCollection(FILES)
    .find(own, { fields: { type: 1 } })
    .documents();
  return files.flatMap(({ _id: fileId, type }) => {
    const isPlayed = type === FILE_TYPES.VIDEO_UPLOADED || type === FILE_TYPES.VIDEO_EXTERNAL;
    const found = places.get(fileId) ?? [];
    const keeping = {
      ahead: found.filter((meeting) => isPlayed && ahead.has(meeting)),
      over: found.filter((meeting) => over.has(meeting)),
    };
    // Where one of its places shows it, it is no secret.
    if (keeping.ahead.length + keeping.over.length < found.length) return [];
    return {
      fileId,
      ahead: keeping.ahead.map(({ _id }) => _id),
      over: keeping.over.map(({ _id }) => _id),
    };
  });
});

type Session = Readonly<{ communityId: string; meetingId: string }>;

const rolesWith = (communityId: string, key: Selector): Selector => ({
  rolesIds: { $in: textsOf(MEETINGS_ROLES, { communityId, key }, "_id") },
});

const presenters = new SharedAnswer(({ communityId, meetingId }: Session) => {
  const presenting = rolesWith(communityId, { $ne: ROLES_KEYS.ATTENDEE });
  return textsOf(
    MEETINGS_MEMBERSHIPS,
    { ...presenting, communityId, meetingId, removedAt: null },
    "personId",
  );
});

/** Those who had a seat and have not called it off. */
const participants = new SharedAnswer(({ communityId, meetingId }: Session) => {
  const absent = rolesWith(communityId, { $in: [ROLES_KEYS.DECLINED, ROLES_KEYS.CANCELED] });
  const seated = { communityId, meetingId, removedAt: null, waitListedAt: null };
  return textsOf(MEETINGS_MEMBERSHIPS, { ...seated, $nor: [absent] }, "personId");
});

const keptAmong = (communityId: string, asked: Selector): readonly Kept[] => {
  const ids = valuesNamedIn(asked, "_id") ?? textsOf(FILES, asked, "_id");
  return keptFiles.of({ communityId, ids: uniq(ids).toSorted() });
};

/** The files that no session keeps at the moment. */
export const keptByNobody: Condition = ({ communityId }, asked) => {
  if (!communityId) return undefined;
  const ids = keptAmong(communityId, asked).map(({ fileId }) => fileId);
  return ids.length > 0 ? { _id: { $nin: ids } } : {};
};

/** What sessions keep for the viewer and others like them. */
export const keptForViewer: Condition = (viewer, asked) => {
  const { communityId, personId } = viewer;
  if (!communityId || !personId) return undefined;
  const isAmong = (people: typeof presenters, meetingId: string): boolean =>
    people.of({ communityId, meetingId }).includes(personId);
  const ids = keptAmong(communityId, asked)
    .filter(
      ({ ahead, over }) =>
        ahead.some((id) => isAmong(presenters, id)) ||
        over.some((id) => viewer.meetingsIds.includes(id) && isAmong(participants, id)),
    )
    .map(({ fileId }) => fileId);
  return ids.length > 0 ? { _id: { $in: ids } } : undefined;
};

/** The recordings that neither their sessions nor a booth shows. */
const unpublished = new SharedAnswer((communityId: string): readonly string[] => {
  const recorded = { communityId, type: FILE_TYPES.VIDEO_RECORDED, supportingFiles: { $exists: true } };
  const ids = textsOf(FILES, recorded, "_id");
  if (ids.length === 0) return ids;
  const listing = { filesIds: { $in: ids }, removedAt: null };
  const shown = new Set([
    ...textsOf(MEETINGS, { communityId, publishRecording: true, ...listing }, "filesIds"),
    ...textsOf(ORGANIZATIONS, listing, "filesIds"),
  ]);
  return ids.filter((id) => !shown.has(id));
});

export const unpublishedRecordings: Condition = ({ communityId }, asked) => {
  const named = valuesNamedIn(asked, "_id");
  const all = communityId ? unpublished.of(communityId) : [];
  const ids = all.filter((id) => named?.includes(id) ?? true);
  return ids.length > 0 ? { _id: { $in: ids } } : undefined;
};

/** The files of sessions that have been released since a time, as a video or a recording: nothing has changed in them. */
export const releasedSince = (communityId: string | undefined, since: Date): Selector => {
  if (!communityId) return { _id: { $in: [] } };
  const begun = { releaseVideoOnStart: true, startsAt: { $gte: since, $lte: released() } };
  const published = { publishRecording: true, updatedAt: { $gte: since } };
  return { _id: { $in: textsOf(MEETINGS, { communityId, $or: [begun, published] }, "filesIds") } };
};
