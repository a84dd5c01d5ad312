/*
 * Builds the desktop header from single composers instead of the one `widget` wrapper that simpler
 * widgets use. Widget data, community, person and admin state are composed ahead of the page
 * record and the logo, and `widgetTarget` stands last, next to the view.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { DesktopHeaderWidget } from "korvessa-ui/components/widgets/desktop-header";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { withIsAdmin } from "korvessa-ui/composers/with-is-admin";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { withLogo } from "korvessa-ui/containers/widgets/helpers/logo-data";
import { widgetTarget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Shared by the page lookup and the logo composer, so both go by the same name.
 */
const composerName = "desktopHeaderComposer";

const withPage = composeWhileDrawn(
  ({ pageId }: Readonly<{ pageId?: string | undefined }>, onData: OnData<{ page?: RecordIn<"pages"> }>) => {
    const page = pageId ? getCollection(COLLECTIONS_NAMES.PAGES).findOne(pageId) : undefined;
    // Without a pageId, or with no record under it, the answer is an object that lacks the `page`
    // key. onData is called in either case.
    onData(null, page ? { page } : {});
  },
  { propsToWatch: ["pageId"] },
  { composerName },
);

export default compose(
  withWidgetData({ widgetComponentName: "DesktopHeader" }),
  communityAware({ callerName: "desktopHeaderContainer" }),
  currentPersonAware(),
  withIsAdmin,
  withPage,
  withLogo("logoUrl", composerName),
  widgetTarget(),
)(DesktopHeaderWidget);
