import { isFields } from "korvessa-platform/ejson";
import { isSafeSelector } from "korvessa-utilities/common/schema/conditions";
import { always, createParamBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** The terms' `filters` are a selector themselves. They narrow the query, whatever they name. */
export const findByWithFilters = createParamBuilder(undefined, ({ filters }) => {
  if (filters == null) return {};
  return isFields(filters) && isSafeSelector(filters) && always(filters);
});
