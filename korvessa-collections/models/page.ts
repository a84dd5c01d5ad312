/*
 * Sorts a page under its administrators' tab and leads from it to its root widget and its route.
 * The route is stored apart and points back to the page, so whether this is the home page takes a
 * lookup, while system and preset pages are known by fields of their own.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import type { Origin } from "korvessa-collections/collections/helpers/stored";
import { mix } from "korvessa-collections/helpers/mix";
import hasRoles from "korvessa-collections/models/mixins/has-roles";
import type PageRoute from "korvessa-collections/models/page-route";
import { collectedRecordOf } from "korvessa-collections/models/record";
import type WidgetConfig from "korvessa-collections/models/widget-config";
import pageSchema from "korvessa-schema/models/page";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PAGES_TABS } from "korvessa-utilities/constants/pages";

/** A page, whose content is a tree of widgets. */
export default class Page extends mix(collectedRecordOf(pageSchema), hasRoles()) {
  /** Under which tab administrators find the page. */
  readonly _type: string;

  constructor(document: Document, origin?: Origin) {
    super(document, origin);
    // Must come after `super`, since `this` cannot be used before it. The tab is worked out once,
    // so a later change of `systemPageType` on the same object does not move it.
    this._type = this.isSystemPage() ? PAGES_TABS.SYSTEM : PAGES_TABS.USER;
  }

  /** The widget that holds all others of the page. */
  contentWidgetConfig(): WidgetConfig | undefined {
    return this.contentId
      ? getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).findOne(this.contentId)
      : undefined;
  }

  pageRoute(): PageRoute | undefined {
    const { _id: pageId, communityId } = this;
    return getCollection(COLLECTIONS_NAMES.PAGE_ROUTES).findOne({ pageId, communityId });
  }

  /**
   * A page without a route is not the home page.
   */
  isHomePage(): boolean {
    return Boolean(this.pageRoute()?.isHome());
  }

  isSystemPage(): boolean {
    return Boolean(this.systemPageType);
  }

  isPresetPage(): boolean {
    return Boolean(this.presetPageType);
  }
}
