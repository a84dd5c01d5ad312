import { Id, schema } from "korvessa-platform/schema/schema";
import { flag } from "korvessa-schema/types/optional";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";

/** By what a saved filter is used: a list's widget, a campaign, or the game. */
export const filterUseSchema = schema({
  isGamePlayerSelector: flag,
  widgetConfigId: { ...Id, optional: true },
  campaignId: { ...Id, optional: true },
}).extend(scopedSchema);
