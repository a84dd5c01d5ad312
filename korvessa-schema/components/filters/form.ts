import filterSchema from "korvessa-schema/models/filters";
import { identifiable } from "korvessa-schema/types/helpers";

/** A filter that is built for a list, a campaign or the game; to which one it belongs is said beside it. */
export const filtersForm = identifiable("_id", { optional: true }).extend(
  filterSchema.omit("widgetConfigIds", "campaignIds", "communityId"),
);
