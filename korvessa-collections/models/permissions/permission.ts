import { recordOf } from "korvessa-collections/models/record";
import permissionSchema from "korvessa-schema/models/permissions/permission";
import { memberOf } from "korvessa-utilities/common/operation";
import { GROUPS_ON_MAPPING } from "korvessa-utilities/constants/permissions";

/** A rule: who may, or may not, do what with what. */
export default class Permission extends recordOf(permissionSchema.omit("on")) {
  /**
   * Whether the rule is about what happens here. One that is limited to a role asks the meeting, or who is
   * concerned, whether they carry it; without any context it holds everywhere.
   */
  on(context?: object): boolean {
    const key = this.group && GROUPS_ON_MAPPING[this.group];
    if (!key || !this.onId || !context) return true;
    const carried = memberOf(memberOf(context, key), "rolesIds");
    return Array.isArray(carried) && carried.includes(this.onId);
  }
}
