/*
 * Ties a menu link to the records around it: the links below it, its two pictures and the roles
 * that may see it. The links and pictures are looked up in their collections at each call, from
 * ids that the link holds.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { mix } from "korvessa-collections/helpers/mix";
import type Image from "korvessa-collections/models/image";
import hasRoute from "korvessa-collections/models/mixins/has-route";
import type PermissionRole from "korvessa-collections/models/permissions/role";
import { collectedRecordOf } from "korvessa-collections/models/record";
import navLinkSchema from "korvessa-schema/models/nav-links/nav-link";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TARGET_ROLES } from "korvessa-utilities/constants/permissions";

const findImage = (id: string | undefined): Image | undefined =>
  id ? getCollection(COLLECTIONS_NAMES.IMAGES).findOne(id) : undefined;

/** A link of a menu. */
export default class NavLink extends mix(
  collectedRecordOf(navLinkSchema.omit("image", "backgroundImage")),
  hasRoute(),
) {
  /** The links of the group. */
  navLinks(): NavLink[] {
    // A link is a group simply by being the parent of others, so its own id becomes the `parentId`
    // to look for.
    const { _id: parentId, communityId } = this;
    return getCollection(COLLECTIONS_NAMES.NAV_LINKS).find({ parentId, communityId }).fetch();
  }

  /** Who may see the page may see the link; other links are for those who may see pages at all. */
  getRoles(): PermissionRole[] | undefined {
    const pageRoute = this.getPageRoute();
    // Once there is a page route its answer stands, even if that is undefined. The PAGE role is
    // for links without one.
    if (pageRoute) return pageRoute.getRoles();
    return getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES).getByNames(
      [TARGET_ROLES.PAGE],
      this.communityId,
    );
  }

  backgroundImage(): Image | undefined {
    return findImage(this.backgroundImageId);
  }

  /**
   * The schema field of the same name is omitted above, which leaves the name free for this
   * method.
   */
  image(): Image | undefined {
    return findImage(this.imageId);
  }
}
