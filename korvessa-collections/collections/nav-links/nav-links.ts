/*
 * Defines the collection of navigation links, which form a tree: a link points up through
 * parentId, and a group lists its links in childrenIds. Since the tree is stored in both
 * directions, the removal hook has to mend both. The other abilities come from the mixins, with
 * the order scoped to a community, a widget config and a parent.
 */
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks, { type AfterRemove } from "korvessa-collections/collections/mixins/hooks";
import orderable from "korvessa-collections/collections/mixins/orderable";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import NavLink from "korvessa-collections/models/nav-link";
import * as navLinksQueries from "korvessa-collections/query-builders/nav-links";
import navLinkSchema from "korvessa-schema/models/nav-links/nav-link";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The links of menus and headers. */
class NavLinksCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.NAV_LINKS,
    schema: navLinkSchema,
    record: NavLink,
    associations: {
      parent: COLLECTIONS_NAMES.NAV_LINKS,
      children: COLLECTIONS_NAMES.NAV_LINKS,
      widgetConfig: COLLECTIONS_NAMES.WIDGET_CONFIGS,
      backgroundImage: COLLECTIONS_NAMES.IMAGES,
      image: COLLECTIONS_NAMES.IMAGES,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  orderable({ scopeTo: ["communityId", "widgetConfigId", "parentId"] }),
  trackRemoves(),
  redisNamespaceble,
  queryable2(navLinksQueries),
  persistable,
  emitEvent,
) {
  /** A group goes with its links, and out of the group that holds it. */
  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    // An absent list counts as empty, so a removal that reports no items cleans up nothing.
    const { removedItems: removed = [] } = context;
    for (const { _id, communityId } of removed) {
      // If group G held links A and B, this removes both, as their parentId is G. The removal goes
      // through this same collection, so links below A or B are reached in the same way, level by
      // level.
      this.remove({ parentId: _id, communityId });
      // Without multi the update would stop at the first match. $pull takes out the one id, so a
      // parent with childrenIds [F, G] keeps [F].
      this.update({ communityId, childrenIds: _id }, { $pull: { childrenIds: _id } }, { multi: true });
    }
    super.afterRemove(selector, options, result, context);
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    navLinks: NavLinksCollection;
  }
}

export const NavLinks = builder(NavLinksCollection, COLLECTIONS_NAMES.NAV_LINKS);
