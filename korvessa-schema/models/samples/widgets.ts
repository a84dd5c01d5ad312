import * as styleSettingSchemas from "korvessa-schema/models/style-settings";
import * as widgetConfigSchemas from "korvessa-schema/models/widget-configs";
import WIDGETS from "korvessa-utilities/constants/widgets";

const communityId = "event".padEnd(17, "a");

/** What a widget cannot be without. */
const REQUIRED: Readonly<Record<string, object>> = {
  [WIDGETS.HERO]: { headline: "Welcome" },
  [WIDGETS.PHOTO]: { photoType: WIDGETS.PHOTO_FLAT },
  [WIDGETS.PHOTO_FLAT]: { widgetType: WIDGETS.PHOTO, photoType: WIDGETS.PHOTO_FLAT },
  [WIDGETS.PHOTO_CAROUSEL]: { widgetType: WIDGETS.PHOTO, photoType: WIDGETS.PHOTO_CAROUSEL },
};

/** A typical widget configuration of each type, and a typical change to it. */
export const widgetConfigsSamples = Object.fromEntries(
  Object.entries(widgetConfigSchemas).map(([type, schema]) => [
    type,
    {
      schema,
      document: { widgetType: type, widgetName: "Widget", communityId, ...REQUIRED[type] },
      modifier: { $set: { widgetName: "Mine", hasCustomWidgetName: true } },
    },
  ]),
);

/** A typical style setting of each type, and a typical change to it. */
export const styleSettingsSamples = Object.fromEntries(
  Object.entries(styleSettingSchemas).map(([type, schema]) => [
    type,
    { schema, document: { type, styles: {}, communityId }, modifier: { $set: { styles: {} } } },
  ]),
);
