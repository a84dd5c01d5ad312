import { recordOf } from "korvessa-collections/models/record";
import taskCompletionSchema from "korvessa-schema/models/task-completion";

/** A task that somebody has done. */
export default class TaskCompletion extends recordOf(taskCompletionSchema) {}
