/*
 * Builds style settings, either for a whole community or for one type of widget. `styled` is what
 * widget factories use to attach fixed styles to themselves.
 */
import entity, { same } from "korvessa-collections/obj-factories/helpers/entity";
import type { StyleAttributes } from "korvessa-schema/models/style-setting";
import { defineFactory } from "korvessa-utilities/common/factories";
import { generateWidgetStyleType } from "korvessa-utilities/common/widgets-utils";
import { STYLE_SETTINGS } from "korvessa-utilities/constants/style-settings";
import type { Factory } from "korvessa-vendor/factory";

/**
 * `styles` is made by a function so that each document gets an object of its own; `styled` copies
 * its styles for the same reason.
 */
export const StyleSettings = defineFactory(entity)
  .attr("communityId", ["communityId"], same)
  .attr("styles", () => ({}));

/** The style that a whole community shares. */
export const StyleSettingsGlobal = defineFactory(StyleSettings).attr("type", STYLE_SETTINGS.GLOBAL);

/**
 * The type follows from the option `widgetType`, so whoever builds the setting has to pass it.
 */
export const StyleSettingsWidget = defineFactory(StyleSettings)
  .option("widgetType", "")
  .attr("type", ["widgetType"], generateWidgetStyleType);

/** The style setting of a widget that looks like this. */
export const styled = (styles: Readonly<Partial<StyleAttributes>>): Factory =>
  defineFactory(StyleSettingsWidget).attr("styles", () => ({ ...styles }));
