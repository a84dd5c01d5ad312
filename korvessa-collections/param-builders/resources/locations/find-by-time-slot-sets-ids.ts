import { schema } from "korvessa-platform/schema/schema";
import { always, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Locations of a time slot set. Those that name no sets belong to all of them, unless only matching ones count. */
export const findByTimeSlotSetsIds = ({ matchingOnly = false } = {}) =>
  paramBuilder(schema({ timeSlotSetId: { type: String, optional: true } }), ({ timeSlotSetId }) => {
    if (!timeSlotSetId) return {};
    const isMatching = { timeSlotSetsIds: timeSlotSetId };
    return matchingOnly ? isMatching : always({ $or: [isMatching, { timeSlotSetsIds: { $exists: false } }] });
  });
