/*
 * Declares the method through which a dashboard asks for figures, and decides who may have them.
 * The rule compares the requested filter with the scope of the call, then `run` hands types and
 * filter to whatever function was put into `statistics`. That function is provided from elsewhere,
 * so this module does not depend on the computation.
 */
import { isStaffOf } from "korvessa-api/utils/access/standing";
import { scoped } from "korvessa-api/utils/methods";
import { forAdministrators, type Rule } from "korvessa-api/utils/methods/authorizable";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { Provided } from "korvessa-utilities/common/provided";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { STATISTICS_TYPES } from "korvessa-utilities/constants/statistics";
import { keysOf } from "korvessa-utilities/constants/table";

export const queryStatisticsMethodName = "statistics/statistics#query";

/**
 * `communityId` is given here as well as in the scope, since the computation receives only the
 * filter. The dates are required, booth and label are not.
 */
const filterSchema = schema({
  communityId: Id,
  organizationId: { ...Id, optional: true },
  startDate: Date,
  endDate: Date,
  labelId: { ...Id, optional: true },
});

const argumentSchema = schema({
  types: Array,
  "types.$": { type: String, allowedValues: keysOf(STATISTICS_TYPES) },
  filter: { type: filterSchema },
}).extend(scopedSchema);

type Query = DocumentOf<typeof argumentSchema>;

/** Computes the figures of these types for one filter. */
export const statistics = new Provided<(types: Query["types"], filter: Query["filter"]) => unknown>(
  "the statistics",
);

/** An event's figures are for its administrators; those of a booth also for its staff. */
const allowed: Rule = (call, { filter }) => {
  const { communityId, personId } = call;
  const organizationId = textOf(filter, "organizationId");
  // The two ids must agree: access is judged by the call's event, but the figures are computed for
  // the filter's. Without this check, an administrator of one event could ask for another's.
  return (
    memberOf(filter, "communityId") === communityId &&
    (forAdministrators(call, {}) ||
      (organizationId !== undefined && isStaffOf(organizationId, personId, communityId)))
  );
};

/** The figures of a dashboard. */
export const queryStatisticsMethod = new ValidatedMethod<Query, unknown>({
  name: queryStatisticsMethodName,
  schema: argumentSchema,
  isCleaned: true,
  isRead: true,
  authorizable: allowed,
  mixins: [scoped],
  run({ types, filter }) {
    // A simulated call stops before `get()`, so it needs no provided function.
    return this.isSimulation ? null : statistics.get()(types, filter);
  },
});
