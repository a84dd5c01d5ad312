import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { MethodError } from "korvessa-platform/errors";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import meetingSchema from "korvessa-schema/models/meetings/meeting";
import { change, type DocumentOf } from "korvessa-platform/schema/schema";
import moment from "korvessa-utilities/common/dates";

/** What a write says about a meeting: read as it will be stored, with what only helps to write it. */
export const writtenSchema = change(meetingSchema, { communityId: { optional: true } }).omit(
  "externalWebinar",
);

export type Written = DocumentOf<typeof writtenSchema> & Readonly<{ _id?: string | undefined }>;

/** A write on its way, as the rules see it. */
export type MeetingChange = Readonly<{
  written: Written;
  /** The names of all fields that the write sets or unsets, as they came. */
  fields: readonly string[];
  /** The meeting before the write; nothing while it is being inserted. */
  stored: Meeting | undefined;
  /** The community that is written, else that of the meeting. */
  communityId: string | undefined;
  isUpdatingVideo: boolean;
}>;

/** Throws when the write must not happen. */
export type Rule = (change: MeetingChange) => void;

export const refuse = (reason: string, code: string = NOT_ALLOWED_ERROR): never => {
  throw new MethodError(code, reason);
};

export const isSameMoment = (one: Date | undefined, other: Date | undefined): boolean =>
  one === other || (one !== undefined && other !== undefined && moment(one).isSame(other));

/** A new meeting has not been moved. */
export const isMoved = ({ written, stored }: MeetingChange): boolean =>
  stored !== undefined &&
  ((written.startsAt !== undefined && !isSameMoment(written.startsAt, stored.startsAt)) ||
    (written.duration !== undefined && written.duration !== stored.duration));

/** When the meeting takes place after the write. */
export function timesAfter({
  written,
  stored,
}: Pick<MeetingChange, "written" | "stored">): Pick<Written, "startsAt" | "duration" | "_endsAt"> {
  const startsAt = written.startsAt ?? stored?.startsAt;
  const duration = written.duration ?? stored?.duration;
  const _endsAt = startsAt && duration ? moment(startsAt).add(duration, "minutes").toDate() : undefined;
  return { startsAt, duration, _endsAt };
}

/** Whether the write makes the meeting one of a kind that it has not been. */
export const becomes = (
  { written, stored }: MeetingChange,
  kind: "isTradeShow" | "isTalkNow" | "enabledForZEMLO",
): boolean => Boolean(written[kind] && !stored?.[kind]);
