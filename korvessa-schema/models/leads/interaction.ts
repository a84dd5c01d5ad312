import { Id, schema } from "korvessa-platform/schema/schema";
import { flag } from "korvessa-schema/types/optional";
import timestamps from "korvessa-schema/types/timestamps";
import { LEAD_INTERACTIONS_TYPES } from "korvessa-utilities/constants/leads";
import { keysOf } from "korvessa-utilities/constants/table";

/** One contact between a lead and the organisation. */
export const interactionsSchema = schema({
  type: { type: String, allowedValues: keysOf(LEAD_INTERACTIONS_TYPES) },
  /** Who acted, where that was not the lead. */
  personId: { ...Id, optional: true },
  endsAt: { type: Date, optional: true },
  isOrganizationStaff: flag,
  isAdmin: flag,
}).extend(timestamps);
