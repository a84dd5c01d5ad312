import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned, personOwned } from "korvessa-schema/types/helpers";
import timestamps from "korvessa-schema/types/timestamps";

/** Somebody has done one of the tasks of setting up a community. */
const taskCompletionSchema = schema(
  { taskId: String, completedAt: { type: Date, optional: true } },
  "administrators",
)
  .extend(personOwned())
  .extend(communityOwned())
  .extend(timestamps);

export type TaskCompletion = DocumentOf<typeof taskCompletionSchema>;

export default taskCompletionSchema;
