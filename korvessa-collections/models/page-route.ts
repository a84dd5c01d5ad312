/*
 * Connects an address with its page and with the sites it serves, and fills in the parameters of
 * its path. Who may see it is decided by the page, so a route whose page is not found has no roles
 * to give.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type Page from "korvessa-collections/models/page";
import type PermissionRole from "korvessa-collections/models/permissions/role";
import { recordOf } from "korvessa-collections/models/record";
import type Site from "korvessa-collections/models/site";
import pageRouteSchema from "korvessa-schema/models/page-route";
import { interpolateRoute } from "korvessa-utilities/common/routes";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** An address under which a page is found. */
export default class PageRoute extends recordOf(pageRouteSchema.omit("sites")) {
  page(): Page | undefined {
    return getCollection(COLLECTIONS_NAMES.PAGES).findOne(this.pageId);
  }

  sites(): Site[] {
    return getCollection(COLLECTIONS_NAMES.SITES)
      .find({ _id: { $in: this.siteIds } })
      .fetch();
  }

  isHome(): boolean {
    return this.route === "/";
  }

  /**
   * One website among the sites is enough, so a route can be for the website and the event app at
   * once. With no sites both are false.
   */
  isForWebsite(): boolean {
    return this.sites().some((site) => site.isWebsite());
  }

  isForEventApp(): boolean {
    return this.sites().some((site) => site.isEventApp());
  }

  getRoles(): PermissionRole[] | undefined {
    return this.page()?.getRoles();
  }

  /** The path with these values in the place of its parameters. */
  interpolatedRoute(parameters: Readonly<Record<string, string>> = {}): string {
    // Each parameter is put into the path that the one before it has produced. Without parameters
    // the path comes back unchanged.
    return Object.entries(parameters).reduce(
      (route, [name, value]) => interpolateRoute(route, value, name),
      this.route ?? "/",
    );
  }
}
