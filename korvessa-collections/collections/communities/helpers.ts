import type { Selector } from "korvessa-platform/documents/types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Leaves out what was recorded while the event was being prepared. Goes into pipelines over records with `createdAt`. */
export const excludeDataBeforeLaunchAggregation = (): Selector[] => [
  {
    $lookup: {
      from: COLLECTIONS_NAMES.COMMUNITIES,
      localField: "communityId",
      foreignField: "_id",
      as: "launched",
    },
  },
  { $unwind: { path: "$launched", preserveNullAndEmptyArrays: true } },
  {
    $match: {
      $expr: {
        $or: [{ $not: ["$launched.launchedDate"] }, { $gte: ["$createdAt", "$launched.launchedDate"] }],
      },
    },
  },
  { $project: { launched: 0 } },
];
