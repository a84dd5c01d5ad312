import { collectedRecordOf } from "korvessa-collections/models/record";
import filterSchema, { type Filter as FilterFields } from "korvessa-schema/models/filters";

/** What the choice among saved filters offers first: no filter at all. */
export const UNSET_FILTER_ALL_TEXT = "All";
export const UNSET_FILTER_PEOPLE_TEXT = "Everyone";

/** Conditions that somebody has saved under a name. */
export class Filter extends collectedRecordOf(filterSchema) {
  /** The conditions as a search takes them: it asks for all, or for any where the filter says that one is enough. */
  toSearchBy(): NonNullable<FilterFields["searchBy"]> {
    const { searchBy = [], disjunctive } = this;
    return disjunctive ? searchBy.map((term) => ({ ...term, disjunctive })) : searchBy;
  }
}
