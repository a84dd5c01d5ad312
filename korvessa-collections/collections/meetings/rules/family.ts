/*
 * Refuses to move a stored meeting when a child would then reach beyond its parent's time. If the
 * write names a parent, the moved meeting is the one child to compare with it; otherwise the moved
 * meeting is the parent and its children that aren't removed are compared. New meetings and writes
 * that move nothing pass.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import {
  isMoved,
  type MeetingChange,
  refuse,
  timesAfter,
} from "korvessa-collections/collections/meetings/rules/meeting-change";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { INVALID_ERROR } from "korvessa-utilities/constants/errors";

type Times = Readonly<{ startsAt?: Date | undefined; _endsAt?: Date | undefined }>;

/**
 * Each end is compared only if both have it, and equal times fit: a child from 9:00 to 10:00 is
 * within a parent from 9:00 to 9:30 at its start but not at its end.
 */
const isWithin = (child: Times, parent: Times): boolean =>
  (!parent.startsAt || !child.startsAt || child.startsAt >= parent.startsAt) &&
  (!parent._endsAt || !child._endsAt || child._endsAt <= parent._endsAt);

export const OUT_OF_RANGE = "Parents and their children must start and end on the same range";

/** The parts of a meeting take place during it. */
export function checkFamily(change: MeetingChange): void {
  const { written, stored, communityId } = change;
  if (!stored || !isMoved(change)) return;
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  if (written._id && meetings.findOne({ communityId, parentId: written._id })) return;

  const moved = timesAfter(change);
  const fields = { startsAt: 1, _endsAt: 1 } as const;
  const parent = written.parentId ? meetings.findOne(written.parentId, { fields }) : moved;
  const children = written.parentId
    ? [moved]
    : meetings.find({ parentId: written._id ?? stored._id, removedAt: null }, { fields }).fetch();
  // A parent that isn't found refuses nothing, nor does a meeting without children, as every holds
  // for an empty list.
  if (parent && !children.every((child) => isWithin(child, parent))) refuse(OUT_OF_RANGE, INVALID_ERROR);
}
