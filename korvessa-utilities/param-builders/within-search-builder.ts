import type { SearchTerm } from "korvessa-utilities/common/schema/filters";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";
import { always, type ParamBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/**
 * The records among which a list searches at all, in the form of search terms: its saved filter. Whatever else is
 * searched for, and however that is combined, these hold.
 */
export const withinSearchBuilder: ParamBuilder<{ withinSearchBy?: readonly SearchTerm[] | undefined }> = ({
  withinSearchBy,
}) => {
  const condition = withinSearchBy ? searchByFieldBuilder({ searchBy: withinSearchBy }) : false;
  return condition && Object.keys(condition).length > 0 ? always({ ...condition }) : {};
};
