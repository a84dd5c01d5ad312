import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";

export const DEFAULT_JOIN_TRADE_SHOW_BUTTON_LABEL = "Join Trade Show";

/** Leads into the next trade-show meeting of an organization. */
const joinTradeShowButtonSchema = widgetConfigSchema.extend(
  schema({ label: { type: String, defaultValue: DEFAULT_JOIN_TRADE_SHOW_BUTTON_LABEL } }),
);

export default joinTradeShowButtonSchema;
