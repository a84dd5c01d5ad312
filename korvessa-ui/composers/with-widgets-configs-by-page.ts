/*
 * Gives a view the widget configurations that match both a community and a page, and watches
 * pageId for changes.
 */
import type { Collections } from "korvessa-platform/collection/registry";
import { getCollection } from "korvessa-platform/collection/registry";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type WidgetConfig = Collections["widgetConfigs"]["record"];

type Needed = Readonly<{ communityId?: string | null | undefined; pageId?: string | null | undefined }>;

/** Adds the configurations of all widgets of a page; none when no page is named. */
export const withWidgetsConfigsByPage = composeWhileDrawn(
  ({ communityId, pageId }: Needed, onData: OnData<{ widgetConfigsOnPage: WidgetConfig[] }>) => {
    // Without a pageId the collection is not searched. onData is still called, with an empty list,
    // so the view does not wait for a page that nobody named.
    const widgetConfigsOnPage = pageId
      ? getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).find({ communityId, pageId }).fetch()
      : [];
    onData(null, { widgetConfigsOnPage });
  },
  { propsToWatch: ["pageId"] },
  { composerName: "widgetsConfigsByPage" },
);
