import { collectedRecordOf } from "korvessa-collections/models/record";
import filterSchema from "korvessa-schema/models/filters";

/** What the choice among saved filters offers first: no filter at all. */
export const UNSET_FILTER_ALL_TEXT = "All";
export const UNSET_FILTER_PEOPLE_TEXT = "Everyone";

/** Conditions that somebody has saved under a name. */
export class Filter extends collectedRecordOf(filterSchema) {}
