/*
 * Adds the texts, layout and target of a call-to-action bar to the common settings. Heading and
 * button text have default wording, while `ctaRoute` declares no default here, so a new bar has
 * words before it has a target.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { flag, text } from "korvessa-schema/types/optional";
import route from "korvessa-schema/types/route";
import { CTA_BAR_LAYOUTS } from "korvessa-utilities/constants/widgets";

/** Two lines and a call to action. */
const ctaBarSchema = widgetConfigSchema.extend(
  schema({
    heading: { ...text, defaultValue: "Heading goes here" },
    subheading: text,
    layout: { ...text, defaultValue: CTA_BAR_LAYOUTS.LEFT },
    ctaText: { ...text, defaultValue: "Call to action" },
    ctaRoute: { type: route, optional: true },
    ctaTargetBlank: flag,
    ctaNativeTargetExternal: flag,
  }),
);

export default ctaBarSchema;
