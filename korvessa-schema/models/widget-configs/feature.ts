/*
 * Builds the feature widget from two field sets that are exported for reuse. Items of the generic
 * list merge in both, and items of the documents gallery take the heading and text, so a default
 * changed here changes there too.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { flag, text } from "korvessa-schema/types/optional";
import route from "korvessa-schema/types/route";
import { hasOne } from "korvessa-schema/utils/associations";
import { CTA_TYPES, FEATURE_LAYOUTS } from "korvessa-utilities/constants/widgets";

export const TextAndHeading = schema({ heading: { ...text, defaultValue: "Heading goes here" }, text });

/**
 * Documents gallery items declare their own `ctaType` and `ctaText` instead, because they start
 * with no call to action and the words "Download File".
 */
export const CtaButton = schema({
  ctaType: { ...text, defaultValue: CTA_TYPES.BUTTON },
  ctaText: { ...text, defaultValue: "Call to action" },
  ctaRoute: { type: route, optional: true },
  ctaTargetBlank: flag,
  ctaNativeTargetExternal: flag,
});

/** An image beside a text with a call to action. */
const featureSchema = widgetConfigSchema
  .extend(
    schema({
      layout: { ...text, defaultValue: FEATURE_LAYOUTS.LEFT },
      /** The image leads where the call to action does. */
      ctaWrapGraphic: flag,
    }),
  )
  .extend(TextAndHeading)
  .extend(CtaButton)
  .extend(hasOne("image", { optional: true }));

export default featureSchema;
