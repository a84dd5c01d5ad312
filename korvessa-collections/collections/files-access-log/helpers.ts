import type { Selector } from "korvessa-platform/documents/types";
import { excludeDataBeforeLaunchAggregation } from "korvessa-collections/collections/communities/helpers";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const unwind = (path: string): Selector => ({ $unwind: { path, preserveNullAndEmptyArrays: true } });

/** Joins who has the file. Uses that name their organisations keep to these: else one use would count twice. */
const joinPlace = (from: string, as: string): Selector[] => [
  { $lookup: { from, localField: "fileId", foreignField: "filesIds", as } },
  { $addFields: { [as]: { $cond: [{ $size: { $ifNull: ["$organizationIds", []] } }, [], `$${as}`] } } },
];

/** How files were used, in a row for each organisation that they belong to. */
export const fileAccessLogDataByOrgAggregation = ({
  fetchAdminAndStaffs = false,
  organizationIds,
  communityId,
  type,
}: Readonly<{
  fetchAdminAndStaffs?: boolean;
  /** An id, or a condition. */
  organizationIds?: string | Selector;
  communityId: string;
  type?: string;
}>): Selector[] => [
  { $match: { communityId, ...(organizationIds && { organizationIds }), ...(type && { type }) } },
  ...excludeDataBeforeLaunchAggregation(),
  ...joinPlace(COLLECTIONS_NAMES.MEETINGS, "meeting"),
  ...joinPlace(COLLECTIONS_NAMES.ORGANIZATIONS, "organization"),
  ...["$meeting", "$organizationIds", "$meeting.organizationIds", "$organization"].map(unwind),
  {
    $project: {
      type: 1,
      fileId: 1,
      isAdmin: 1,
      isVideo: 1,
      fileName: 1,
      personId: 1,
      createdAt: 1,
      communityId: 1,
      isOrganizationStaff: 1,
      playedSeconds: { $ifNull: ["$playedSeconds", 0] },
      organizationId: {
        $ifNull: ["$organizationIds", { $ifNull: ["$meeting.organizationIds", "$organization._id"] }],
      },
    },
  },
  {
    $match: {
      organizationId: { $exists: true },
      ...(!fetchAdminAndStaffs && { isAdmin: { $ne: true }, isOrganizationStaff: { $ne: true } }),
    },
  },
];
