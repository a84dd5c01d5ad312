import { interactionsSchema } from "korvessa-schema/models/leads/interaction";
import { messagesSchema, notesSchema } from "korvessa-schema/models/leads/notes-and-messages";
import { staffMetSchema } from "korvessa-schema/models/leads/staff-met";
import { type DocumentOf, Id, Integer, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { flag } from "korvessa-schema/types/optional";
import timestamps from "korvessa-schema/types/timestamps";
import { sameFields } from "korvessa-schema/utils/same-fields";
import { LEAD_INTERACTIONS_TYPES, LEAD_TYPES } from "korvessa-utilities/constants/leads";
import { keysOf, valuesOf } from "korvessa-utilities/constants/table";

const list = { type: Array, defaultValue: [] } as const;

const counters = valuesOf(LEAD_INTERACTIONS_TYPES).flatMap((type) =>
  "countField" in type ? [type.countField] : [],
);

/** All contact between a person and an exhibiting organisation, whose staff reads it as the owner. */
export const leadSchema = schema(
  {
    /** Active leads have sought contact; passive ones have only looked. */
    type: { type: String, allowedValues: keysOf(LEAD_TYPES) },
    organizationId: Id,
    personId: Id,
    staffAssignedTo: { ...Id, optional: true },
    /** The person has joined the organisation's staff since. */
    isOrganizationStaff: flag,
    notes: list,
    "notes.$": notesSchema,
    messages: list,
    "messages.$": messagesSchema,
    interactions: list,
    "interactions.$": interactionsSchema,
    staffMet: { type: Array, optional: true },
    "staffMet.$": staffMetSchema,
    ...sameFields(counters, { type: Integer, optional: true, defaultValue: 0, min: 0 }),
  },
  "owner",
)
  .extend(communityOwned())
  .extend(timestamps);

export type Lead = DocumentOf<typeof leadSchema>;
