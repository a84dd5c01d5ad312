/*
 * Supplies the text by which a term is searched: its wording and its key, joined with a space into
 * one value.
 */
import { mix } from "korvessa-collections/helpers/mix";
import searchable, { createsSearchEntries } from "korvessa-collections/models/mixins/searchable";
import type {
  RawEntry,
  SearchEntry,
} from "korvessa-collections/models/mixins/searchable/creates-search-entries";
import { collectedRecordOf } from "korvessa-collections/models/record";
import { termsSchema } from "korvessa-schema/models/terms";

/** The wording of one message of the interface. */
export default class Term extends mix(collectedRecordOf(termsSchema), createsSearchEntries(), searchable()) {
  override buildSearchEntryValue(): RawEntry {
    // Only a custom wording of null or undefined falls back to `term`; an empty one is kept.
    return { value: [this.customTerm ?? this.term, this.key].join(" ") };
  }

  override buildSearchCache(): SearchEntry[] {
    return this.toSearchCacheEntry();
  }
}
