import { Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import timestamps from "korvessa-schema/types/timestamps";

/** What a finished background job hands to the browser that started it. */
const jobResultSchema = schema(
  {
    jobId: { ...Id, optional: true },
    /** Decides how the browser shows the result. */
    type: String,
    /** Of a job that failed: its `error`. */
    data: { type: Object, blackbox: true },
  },
  "owner",
)
  .extend(communityOwned())
  .extend(timestamps);

export default jobResultSchema;
