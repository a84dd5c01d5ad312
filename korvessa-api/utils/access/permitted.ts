import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { readableRoles } from "korvessa-collections/collections/permissions/readable-roles";
import { type Bearer, rolesBearerOf } from "korvessa-collections/collections/permissions/subject";
import findByRoles from "korvessa-collections/param-builders/find-by-roles-builder";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, type PermissionGroup, type TargetRole } from "korvessa-utilities/constants/permissions";
import { pick } from "korvessa-vendor/lodash";
import { SharedAnswer } from "./shared-answer";

/*
 * What the community's own rules let somebody read. Many members have the same roles, and share what follows from them.
 */

type User = Readonly<{ communityId: string; userId: string | null }>;

const standings = new SharedAnswer(({ communityId, userId }: User) => {
  const subject = rolesBearerOf(userId, communityId);
  const roles = subject.getRoles?.() ?? [];
  return { isVisitor: subject.isVisitor, roles: roles.map((role) => pick(role, ["_id", "labelId"])) };
});

type Standing = ReturnType<typeof standings.of>;

const toSubject = ({ isVisitor, roles }: Standing): Bearer => ({ isVisitor, getRoles: () => roles });

/** A user as the rules on what their roles may do see them. Whoever has a page open costs no query. */
export const rolesBearerFor = (communityId: string, userId: string | null): Bearer =>
  toSubject(standings.of({ communityId, userId }));

type Reader = Readonly<{ communityId: string; standing: Standing; group: PermissionGroup | undefined }>;

const selectors = new SharedAnswer(({ communityId, standing, group }: Reader): Selector | undefined => {
  const roles = readableRoles(toSubject(standing), communityId, group);
  return roles.matchNothing ? undefined : findByRoles(roles) || undefined;
});

type Asked = User & Readonly<{ group?: PermissionGroup | undefined }>;

/** The records that a user's roles let them read, of a group or whichever; `undefined`: none. */
export const readableByRoles = ({ communityId, userId, group }: Asked): Selector | undefined =>
  selectors.of({ communityId, standing: standings.of({ communityId, userId }), group });

const allowances = new SharedAnswer(
  ({ communityId, standing, target, group }: Reader & Readonly<{ target: TargetRole }>): boolean =>
    getCollection(COLLECTIONS_NAMES.PERMISSIONS).can({
      communityId,
      source: toSubject(standing),
      action: CRUD.READ,
      target,
      options: { group },
    }),
);

/** Whether a user's roles let them read such things at all. */
export const mayReadTarget = ({
  communityId,
  userId,
  group,
  target,
}: Asked & Readonly<{ target: TargetRole }>): boolean =>
  allowances.of({ communityId, standing: standings.of({ communityId, userId }), group, target });
