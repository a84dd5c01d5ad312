import { PeopleGallery } from "korvessa-ui/containers/people/people-gallery";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import type { WidgetProps } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import type { StoreState } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import {
  PEOPLE_GALLERY_DEFAULT_LAYOUT_TYPE,
  PEOPLE_GALLERY_ITEM_SIZES,
  PEOPLE_GALLERY_ITEMS_PER_ROW,
  PEOPLE_GALLERY_PHOTO_SIZES,
} from "korvessa-utilities/constants/widgets";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { valuesOf } from "korvessa-utilities/constants/table";

const SIZES = valuesOf(PEOPLE_GALLERY_PHOTO_SIZES);
const sizeOf = (value: unknown) => SIZES.find((size) => size === value);

/** How an administrator wants the gallery. */
const withSettings = adds("withGallerySettings", ({ widgetConfig }: Pick<WidgetProps, "widgetConfig">) => {
  const keys = memberOf(widgetConfig, "displayAttributeKeys");
  return {
    contextId: widgetConfig._id,
    displayAttributeKeys: Array.isArray(keys) && keys.length > 0 ? keys.map(String) : undefined,
    layoutType: textOf(widgetConfig, "layoutType") || PEOPLE_GALLERY_DEFAULT_LAYOUT_TYPE,
    photoSize: sizeOf(memberOf(widgetConfig, "photoSize")) ?? PEOPLE_GALLERY_PHOTO_SIZES.MEDIUM,
    itemSize: sizeOf(memberOf(widgetConfig, "itemSize")) ?? PEOPLE_GALLERY_ITEM_SIZES.MEDIUM,
    itemsPerRow: textOf(widgetConfig, "itemsPerRow") || PEOPLE_GALLERY_ITEMS_PER_ROW.FOUR,
  };
});

export default compose(
  withReduxConnect(({ auth }: StoreState) => ({
    communityId: auth.get("communityId") ?? undefined,
    personId: auth.get("personId") ?? undefined,
  })),
  withWidgetData({ widgetComponentName: "PeopleGallery", shouldGetFilter: true }),
  withSettings,
  styleNames(),
)(PeopleGallery);
