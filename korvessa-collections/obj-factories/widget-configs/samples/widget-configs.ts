import sampleable from "korvessa-collections/obj-factories/helpers/sampleable";
import DefaultWidgetConfig from "korvessa-collections/obj-factories/widget-configs/defaults/widget-config";
import { defineFactory } from "korvessa-utilities/common/factories";
import type { Factory } from "korvessa-vendor/factory";

/** What the widgets of default pages begin with. */
export const WidgetConfig = defineFactory(sampleable, DefaultWidgetConfig);

/** A widget as its type makes it, for a default page. */
export const sampleOf = (widget: Factory): Factory => defineFactory(WidgetConfig, widget);
