import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";

/** How long a list is. Its `_id` says which list: see `countIdOf`. */
const countSchema = schema(
  {
    /** Before the range for which the list was asked. */
    beforeCount: Number,
    /** With the search terms; what lies before the range counts too. */
    filterCount: Number,
    totalCount: Number,
  },
  "everyone",
).extend(communityOwned());

export type Count = DocumentOf<typeof countSchema>;

export default countSchema;
