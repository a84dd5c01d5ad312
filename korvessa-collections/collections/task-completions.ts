/*
 * Records which tasks a community has completed, at most one record for each task when they are
 * made through findOrCreate. It looks for a completion first and inserts one only if there is
 * none, giving back the id either way.
 */
import { atomic } from "korvessa-platform/collection/tables";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import TaskCompletion from "korvessa-collections/models/task-completion";
import * as taskCompletionsQueries from "korvessa-collections/query-builders/task-completions";
import taskCompletionSchema, {
  type TaskCompletion as Completion,
} from "korvessa-schema/models/task-completion";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Which tasks of setting up an event are done. */
class TaskCompletionsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.TASK_COMPLETIONS,
    schema: taskCompletionSchema,
    record: TaskCompletion,
  }),
  hooks,
  common,
  timestampable,
  redisNamespaceble,
  queryable2(taskCompletionsQueries),
) {
  /** A task is done once in a community, whoever does it. Answers the id of its completion. */
  findOrCreate({
    taskId,
    communityId,
    personId,
  }: Pick<Completion, "taskId" | "communityId" | "personId">): string {
    // Looking and inserting belong in one atomic step; apart, two calls could both find nothing
    // and both insert. If Ann has done "invite" and Bob does it later in the same community, he
    // gets the id of Ann's completion, and the stored personId remains hers.
    return atomic(
      () =>
        this.findOneBy("taskId", { communityId, taskId })?._id ??
        this.insert({ communityId, taskId, personId }),
    );
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    taskCompletions: TaskCompletionsCollection;
  }
}

export default builder(TaskCompletionsCollection, COLLECTIONS_NAMES.TASK_COMPLETIONS);
