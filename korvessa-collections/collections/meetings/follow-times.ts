import type { Collection } from "korvessa-platform/collection/collection";
import { getEndsAt } from "korvessa-schema/types/helpers/date-time-duration";

/**
 * A write that says only when meetings begin, or only how long they take, moves their ends too. One that has no time any
 * more has no end: the schema, which works ends out itself, would not let it go.
 */
export function followTimes(meetings: Collection, ids: readonly string[]): void {
  const fields = { startsAt: 1, duration: 1, _endsAt: 1, communityId: 1 } as const;
  for (const { _id, ...meeting } of meetings.table.find({ selector: { _id: { $in: ids } }, fields })) {
    const { startsAt, duration, _endsAt, communityId } = meeting;
    const isTimed = startsAt instanceof Date && typeof duration === "number" && duration > 0;
    const due = isTimed ? getEndsAt(startsAt, duration) : undefined;
    if (due?.getTime() === (_endsAt instanceof Date ? _endsAt.getTime() : undefined)) continue;
    const modifier = isTimed ? { $set: { startsAt, duration } } : { $unset: { _endsAt: "" } };
    meetings.update(_id, modifier, { communityId, noHooks: true, bypassCollection2: !isTimed });
  }
}
