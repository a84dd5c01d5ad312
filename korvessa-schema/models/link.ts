import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import timestamps from "korvessa-schema/types/timestamps";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

/** An outside address under a name. */
const linkSchema = schema(
  {
    name: { type: String, min: 3, max: 100 },
    url: { type: String, regEx: RegEx.Url },
    targetBlank: { type: Boolean, optional: true },
    /** The phone app leaves the address to the phone's browser. */
    nativeTargetExternal: { type: Boolean, optional: true },
  },
  "everyone",
)
  .extend(communityOwned())
  .extend(timestamps);

export type Link = DocumentOf<typeof linkSchema>;

export default linkSchema;
