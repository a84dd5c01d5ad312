import type { FindOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type Label from "korvessa-collections/models/labels/label";
import type Membership from "korvessa-collections/models/meetings/membership";
import { recordOf } from "korvessa-collections/models/record";
import roleSchema from "korvessa-schema/models/meetings/role";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

/** As what somebody takes part in meetings: attendee, speaker, or what the community has added. */
export default class MeetingRole extends recordOf(roleSchema) {
  /** Who has the role, in whatever meeting. */
  memberships(): Membership[] {
    const { _id: rolesIds, communityId } = this;
    return getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).find({ rolesIds, communityId }).fetch();
  }

  /** The label that people receive with the role. */
  getLabel(options?: FindOptions): Label | null {
    const { labelId } = this;
    return (labelId && getCollection(COLLECTIONS_NAMES.LABELS).findOne(labelId, options)) || null;
  }

  isAttendee(): boolean {
    return this.key === ROLES_KEYS.ATTENDEE;
  }
}
