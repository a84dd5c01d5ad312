/*
 * Gives a visitor without a user the roles that permission checks ask for. The community passed to
 * the constructor is kept and decides where those roles are looked up.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type PermissionRole from "korvessa-collections/models/permissions/role";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SOURCE_ROLES } from "korvessa-utilities/constants/permissions";

/** Stands for a visitor in a community. No document is behind it. */
export default class AnonymousProfile {
  readonly isVisitor = true;
  readonly communityId: string | undefined;

  constructor({ communityId }: Readonly<{ communityId?: string | undefined }>) {
    this.communityId = communityId;
  }

  getRoles(): PermissionRole[] {
    // Roles are looked up by name within a community, so without one the list is empty.
    if (!this.communityId) return [];
    return getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES).getByNames(
      [SOURCE_ROLES.ANONYMOUS, SOURCE_ROLES.NO_ROLE],
      this.communityId,
    );
  }
}
