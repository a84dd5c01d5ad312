import { Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";

/** Credits for continuing education that a person has earned in a meeting. */
export const ceuCreditSchema = schema(
  {
    credits: Number,
    note: { type: String, optional: true },
    /** Who awarded them, when it was done by hand. */
    awardedByPersonId: { ...Id, optional: true },
  },
  "owner",
)
  .extend(hasOne("person"))
  .extend(hasOne("meeting"))
  .extend(communityOwned())
  .extend(timestamps);
