import { getCollection } from "korvessa-platform/collection/registry";
import type MeetingRole from "korvessa-collections/models/meetings/role";
import { collectedRecordOf } from "korvessa-collections/models/record";
import membershipSchema from "korvessa-schema/models/meetings/membership";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The part of one person in one meeting. */
export default class Membership extends collectedRecordOf(membershipSchema.omit("meeting", "person")) {
  /** Its own roles, or those of the given ids. */
  getRoles(rolesIds: readonly string[] = this.rolesIds ?? []): MeetingRole[] {
    return getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES)
      .find({ _id: { $in: rolesIds } })
      .fetch();
  }

  includesWebinarHost(rolesIds?: readonly string[]): boolean {
    return this.getRoles(rolesIds).some(({ enabledForWebinarHost }) => enabledForWebinarHost);
  }

  includesWebinarPanelist(rolesIds?: readonly string[]): boolean {
    return this.getRoles(rolesIds).some(({ enabledForWebinarPanelist }) => enabledForWebinarPanelist);
  }
}
