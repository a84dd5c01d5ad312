/*
 * Keeps records updated strictly after `afterUpdatedAt`; without that date it sets no condition.
 */
import { schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export default paramBuilder(
  schema({ afterUpdatedAt: { type: Date, optional: true } }),
  ({ afterUpdatedAt }) => (afterUpdatedAt ? { updatedAt: { $gt: afterUpdatedAt } } : {}),
);
