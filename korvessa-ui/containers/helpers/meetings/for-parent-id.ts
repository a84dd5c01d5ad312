/*
 * Sets up the general `byIdData` to find a meeting by the prop `parentId` and give it as `parent`,
 * so that it does not take the name `meeting`.
 */
import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings the meeting to which another one belongs. */
export const forParentId = byIdData({
  collection: COLLECTIONS_NAMES.MEETINGS,
  propName: "parent",
  publicationName: "meetings/meetings#byId",
  shouldBlock: true,
  idPropName: "parentId",
  // A meeting that stands alone has no `parentId`, and then there is no id to look for.
  idPropFilter: ({ parentId }: Readonly<{ parentId?: string | null | undefined }>) => parentId,
});
