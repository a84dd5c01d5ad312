/*
 * Adds a headline, two subheadings, a call to action and two separate images to the common
 * settings. The headline is the one text not marked optional, and it is capped at 200 characters.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { flag } from "korvessa-schema/types/optional";
import route from "korvessa-schema/types/route";
import { hasOne } from "korvessa-schema/utils/associations";
import { HERO_CTA_TYPES, HERO_LAYOUTS } from "korvessa-utilities/constants/widgets";

/**
 * Shared by both subheadings and, through the spread, by `ctaType` and `ctaText`, which add their
 * own defaults. Raising the limit of 300 here raises it for all four.
 */
const line = { type: String, optional: true, max: 300 } as const;

/** The large opening of a page. */
const heroSchema = widgetConfigSchema
  .extend(
    schema({
      layout: { type: String, optional: true, defaultValue: HERO_LAYOUTS.LARGE },
      headline: { type: String, max: 200 },
      firstSubheading: line,
      secondSubheading: line,
      ctaType: { ...line, defaultValue: HERO_CTA_TYPES.BUTTON },
      ctaText: { ...line, defaultValue: "Call to Action" },
      ctaRoute: { type: route, optional: true },
      openCallToActionInNewWindow: flag,
      nativeTargetExternal: flag,
      backgroundImageTransparent: { ...flag, defaultValue: true },
    }),
  )
  .extend(hasOne("backgroundImage", { optional: true }))
  .extend(hasOne("heroImage", { optional: true }));

export default heroSchema;
