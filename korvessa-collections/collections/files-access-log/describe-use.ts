/*
 * Works out from the fields of one log entry which organisations a use of a file counts for, and
 * who the user is to them. It only reads: first the file, then the meeting, then the person's
 * profile and memberships. What the log's own context names goes before what the file says.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import type { FileAccessLog } from "korvessa-schema/models/file-access-log";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { uniq } from "korvessa-vendor/lodash";

/**
 * Whose file was used, and whether by somebody whom reports leave out: an administrator, or staff of the
 * organisation itself.
 */
export function describeUse(
  log: Readonly<Fields>,
): Pick<FileAccessLog, "organizationIds" | "isAdmin" | "isOrganizationStaff"> {
  const [communityId, personId] = [textOf(log, "communityId"), textOf(log, "personId")];
  const file = getCollection(COLLECTIONS_NAMES.FILES).findOne(textOf(log, "fileId"));
  const meetingId = textOf(log["_context"], "meetingId") ?? file?._meetingId;
  // A meeting of another community is not found, and adds no organisations.
  const meeting =
    meetingId && getCollection(COLLECTIONS_NAMES.MEETINGS).findOne({ _id: meetingId, communityId });
  const own = textOf(log["_context"], "organizationId") ?? file?._organizationId;
  // An organisation named twice counts once: acme from the file and [acme, globex] from the
  // meeting give [acme, globex].
  const organizationIds = uniq([own ?? [], (meeting && meeting.organizationIds) || []].flat());

  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  const staff = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS);
  const booths = { personId, communityId, organizationId: { $in: organizationIds } };
  // Without organisations the key is left out, and nobody counts as staff.
  return {
    ...(organizationIds.length > 0 && { organizationIds }),
    isAdmin: Boolean(profiles.findOne({ personId, communityId })?.isAdmin()),
    isOrganizationStaff: organizationIds.length > 0 && staff.findOne(booths) !== undefined,
  };
}
