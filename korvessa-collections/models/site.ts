import { mix } from "korvessa-collections/helpers/mix";
import communityOwned from "korvessa-collections/models/mixins/community-owned";
import { recordOf } from "korvessa-collections/models/record";
import siteSchema from "korvessa-schema/models/sites/site";
import { SITES } from "korvessa-utilities/constants/sites";

/** The event app or the website of a community. */
export default class Site extends mix(recordOf(siteSchema), communityOwned()) {
  isEventApp(): boolean {
    return this.type === SITES.EVENT_APP.type;
  }

  isWebsite(): boolean {
    return this.type === SITES.WEBSITE.type;
  }

  /** The layout of a page: its own, else the one that all share. */
  getPageLayoutId(pageId: string): string | undefined {
    const own = this.pageLayouts?.find((layout) => layout.pageId === pageId);
    return own?.layoutId ?? this.mainLayoutId;
  }
}
