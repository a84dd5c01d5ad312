import { schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import timestamps from "korvessa-schema/types/timestamps";

/** The frame, in e-mail markup, into which the long texts of campaigns are put. */
const contentLayoutSchema = schema({ name: String, content: String }, "administrators")
  .extend(communityOwned())
  .extend(timestamps);

export default contentLayoutSchema;
