import { userId } from "korvessa-platform/accounts/current-user";
import { getCollection } from "korvessa-platform/collection/registry";
import type { StoredCollection } from "korvessa-collections/collections/helpers/stored";
import { readableRoles } from "korvessa-collections/collections/permissions/readable-roles";
import { type Source, subjectOf } from "korvessa-collections/collections/permissions/subject";
import type { ClassOf } from "korvessa-collections/helpers/mix";
import { logPermissions } from "korvessa-utilities/common/logs/permissions";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { PermissionGroup } from "korvessa-utilities/constants/permissions";
import { isApi, isApp } from "korvessa-utilities/lib/app/is-app";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";
import { omit } from "korvessa-vendor/lodash";

interface PermissionAware extends StoredCollection {
  readonly supportPermissions: boolean;
  transformTermsForPermissions(filterType: string, terms: Terms): Terms;
}

/** The API server works for other programs and is told for whom; the attendee app knows its user. */
function readerFor({ personId }: Terms, communityId: string): Source {
  if (isApp) return userId();
  const selector = { personId: typeof personId === "string" ? personId : "", communityId, removedAt: null };
  return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne(selector);
}

/**
 * Lets readers find only what the community's rules let them read, in the attendee app and on the API server. The
 * rules of one group decide. They are asked anew each time, so that whoever watches sees at once what changes.
 */
const queryableWithPermissions =
  ({ group }: Readonly<{ group?: PermissionGroup }> = {}) =>
  <Base extends ClassOf<PermissionAware>>(base: Base) =>
    class QueryableWithPermissions extends base {
      override get supportPermissions(): boolean {
        return true;
      }

      override transformTermsForPermissions(filterType: string, terms: Terms): Terms {
        const { communityId } = terms;
        if (!isApp && !isApi) {
          logPermissions(`${filterType} we only use permissions on -app`);
          return terms;
        }
        if (!isApp && terms["_skipPermissions"] === true) return omit(terms, "_skipPermissions");
        if (typeof communityId !== "string") return { ...terms, cannotRolesIds: [], matchNothing: true };
        const reader = subjectOf(readerFor(terms, communityId), communityId);
        const roles = readableRoles(reader, communityId, group);
        logPermissions(`${this._name} (${filterType}):`, roles);
        return { ...terms, ...roles };
      }
    };

export default queryableWithPermissions;
