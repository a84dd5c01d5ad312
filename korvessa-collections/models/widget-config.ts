import { collectedRecordOf } from "korvessa-collections/models/record";
import widgetConfigSchema from "korvessa-schema/models/widget-config";

/** A widget on a page and how it is set up. */
export default class WidgetConfig extends collectedRecordOf(widgetConfigSchema) {}
