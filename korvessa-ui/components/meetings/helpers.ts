import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Prepared } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import { isEqual, pick } from "korvessa-vendor/lodash";

type Meeting = RecordIn<"meetings"> & Partial<Prepared>;

/** The meeting's own fields that its card shows. */
const SHOWN = [
  "_id",
  "name",
  "description",
  "startsAt",
  "_endsAt",
  "duration",
  "hasStartDate",
  "hasStartTime",
  "canceledAt",
  "locationId",
  "labelsIds",
  "isPrivate",
  "isPoster",
  "isTalkNow",
  "isTradeShow",
  "mandatory",
  "capacity",
  "membershipsCount",
  "waitListCount",
  "enabledForWaitList",
  "enabledForZEMLO",
  "enabledForVirtualVideos",
  "meetingZEMLOMode",
] as const;

/** The people and tracks on the card, by what it shows of them. */
const around = ({ speakers = [], tracks = [] }: Partial<Prepared>) => [
  speakers.map(({ _id, formattedFullName, photoUrl, membership }) => [
    _id,
    formattedFullName,
    photoUrl,
    membership?.position,
    membership?.rolesIds,
  ]),
  tracks.map(({ _id, name, color }) => [_id, name, color]),
];

/** Whether a meeting's card has to be drawn again. */
export const shouldUpdateMeeting = (previous: Meeting | undefined, next: Meeting | undefined): boolean =>
  previous !== next &&
  (!previous ||
    !next ||
    !isEqual(pick(previous, SHOWN), pick(next, SHOWN)) ||
    !isEqual(around(previous), around(next)));
