/*
 * Ties one text to one meeting and one person, both required. The text may be absent, but a given
 * one has 1 to 99,999 characters.
 */
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";

/** What a member writes down about a meeting, for themselves. */
export const noteSchema = schema({ notes: { type: String, optional: true, min: 1, max: 99_999 } }, "owner")
  .extend(hasOne("meeting"))
  .extend(hasOne("person"))
  .extend(communityOwned())
  .extend(timestamps);

export type Note = DocumentOf<typeof noteSchema>;
