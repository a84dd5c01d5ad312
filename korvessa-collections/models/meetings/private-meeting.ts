import { getCollection } from "korvessa-platform/collection/registry";
import Meeting from "korvessa-collections/models/meetings/meeting";
import type OrganizationTalkNow from "korvessa-collections/models/organizations/talk-now";
import type Person from "korvessa-collections/models/people/person";
import type { FieldChoice } from "korvessa-platform/documents/types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { type PermissionCondition, WHEN } from "korvessa-utilities/constants/permissions";
import { textOf } from "korvessa-utilities/common/operation";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

const { CANCELED, DECLINED, REQUESTOR } = ROLES_KEYS;

/** A meeting that members have arranged among themselves, or a call to a booth. */
export default class PrivateMeeting extends Meeting {
  getRequestors(personFields?: FieldChoice): Person[] {
    return this.peopleWithRole(REQUESTOR, personFields);
  }

  getRequestor(): Person | undefined {
    return this.getRequestors()[0];
  }

  /** Who has arranged it, also when they have called it off. */
  getCreators(personFields?: FieldChoice): Person[] {
    return this.peopleWithRoles([REQUESTOR, CANCELED], personFields);
  }

  getCreator(): Person | undefined {
    return this.getCreators()[0];
  }

  getParticipants(personFields?: FieldChoice): Person[] {
    return this.peopleWithoutRoles([REQUESTOR], personFields);
  }

  getNotDeclinedParticipants(personFields?: FieldChoice): Person[] {
    return this.peopleWithoutRoles([DECLINED], personFields);
  }

  getTalkNow(): OrganizationTalkNow | undefined {
    const { _id: meetingId, communityId } = this;
    return getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_TALK_NOW).findOne({ meetingId, communityId });
  }

  /** A call is over when its time is, or somebody hangs up. */
  override hasEnded(graceMinutes = this.isTalkNow ? 0 : undefined): boolean {
    const isCallOver = this.isTalkNow && graceMinutes === 0 && this.getTalkNow()?.endedAt;
    return Boolean(isCallOver) || super.hasEnded(graceMinutes);
  }

  /** Its members own it, as permissions see it. */
  when(source: unknown): PermissionCondition | null {
    return this.getMembershipFor({ personId: textOf(source, "personId") }) ? WHEN.OWNER : null;
  }

  /** Nobody needs a room alone: it is free again when everybody who was asked has declined, or left. */
  override shouldBlockResources(): boolean {
    if (!super.shouldBlockResources()) return false;
    const asked = this.getMemberships({ withoutRoleKeys: [REQUESTOR] });
    const refused = this.getMemberships({ withRoleKeys: [DECLINED, CANCELED] });
    return refused.length < asked.length;
  }
}
