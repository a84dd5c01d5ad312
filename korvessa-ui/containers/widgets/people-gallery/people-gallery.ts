/*
 * Feeds the people gallery from the store and from its widget's configuration. `withSettings`
 * turns that configuration into plain props with defaults filled in, so it has to come after
 * `withWidgetData`, which supplies it.
 */
import { PeopleGallery } from "korvessa-ui/containers/people/people-gallery";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import type { StoreState } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import {
  PEOPLE_GALLERY_DEFAULT_LAYOUT_TYPE,
  PEOPLE_GALLERY_ITEM_SIZES,
  PEOPLE_GALLERY_ITEMS_PER_ROW,
  PEOPLE_GALLERY_PHOTO_SIZES,
} from "korvessa-utilities/constants/widgets";

/** How an administrator wants the gallery. */
const withSettings = adds(
  "withGallerySettings",
  ({ widgetConfig }: Readonly<{ widgetConfig: WidgetConfigOf<"PeopleGallery"> }>) => {
    // An empty list of keys is treated like one that was never set, and both reach the gallery as
    // undefined. The sizes fall back only on null or undefined, but layout and items per row on
    // any falsy value: 0 per row becomes `FOUR`.
    const { displayAttributeKeys: keys = [] } = widgetConfig;
    return {
      contextId: widgetConfig._id,
      displayAttributeKeys: keys.length > 0 ? keys : undefined,
      layoutType: widgetConfig.layoutType || PEOPLE_GALLERY_DEFAULT_LAYOUT_TYPE,
      photoSize: widgetConfig.photoSize ?? PEOPLE_GALLERY_PHOTO_SIZES.MEDIUM,
      itemSize: widgetConfig.itemSize ?? PEOPLE_GALLERY_ITEM_SIZES.MEDIUM,
      itemsPerRow: widgetConfig.itemsPerRow || PEOPLE_GALLERY_ITEMS_PER_ROW.FOUR,
    };
  },
);

/**
 * Ids that are null in the store become undefined.
 */
export default compose(
  withReduxConnect(({ auth }: StoreState) => ({
    communityId: auth.get("communityId") ?? undefined,
    personId: auth.get("personId") ?? undefined,
  })),
  withWidgetData({ widgetComponentName: "PeopleGallery", shouldGetFilter: true }),
  withSettings,
  styleNames(),
)(PeopleGallery);
