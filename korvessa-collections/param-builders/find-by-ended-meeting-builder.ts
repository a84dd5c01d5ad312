import { now } from "korvessa-platform/reactivity/now";
import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { always, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/**
 * Leaves out what has ended by now; open pages follow. A query that uses it must not be cached while `hideEndedMeetings`
 * is set.
 */
export const findByEndedMeetingsBuilder = paramBuilder(
  schema({ hideEndedMeetings: Flag }),
  ({ hideEndedMeetings }) =>
    hideEndedMeetings ? always({ $or: [{ _endsAt: null }, { _endsAt: { $gt: now() } }] }) : {},
);
