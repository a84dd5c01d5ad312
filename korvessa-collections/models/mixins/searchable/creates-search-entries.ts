import type { Fields } from "korvessa-platform/ejson";
import type { ClassOf } from "korvessa-collections/helpers/mix";
import { stripHtmlSimple } from "korvessa-utilities/common/html-text";
import { LONG_TEXT_LIMIT } from "korvessa-utilities/constants/meetings";

/** A text under which a record is found. */
export type SearchEntry = Readonly<{
  /** The record for which the entry stands: the one that is found, or one related to it. */
  _id: string;
  /** The collection of that record. */
  ref: string;
  value: string;
  /** What kind of text it is. */
  tags?: readonly string[] | undefined;
}>;

export type RawEntry = Readonly<{
  _id?: string | undefined;
  ref?: string | undefined;
  value?: string | null | undefined;
  tags?: readonly string[] | undefined;
}>;

type Given = RawEntry | null | undefined;

export type Identified = Readonly<{ _id: string; collectionName: string }>;

const isBlank = (text: string): boolean => text.trim() === "";

/** Turns what a record says about itself into entries of one form. */
const createsSearchEntries =
  () =>
  <Base extends ClassOf<Identified>>(base: Base) =>
    class CreatesSearchEntries extends base {
      /** What the record is found by. Every record class with this mixin says it. */
      buildSearchEntryValue(_options: Readonly<Fields>): Given | readonly Given[] {
        throw new Error("buildSearchEntryValue must be defined in implementing class");
      }

      toSearchCacheEntry(options: Readonly<Fields> = {}): SearchEntry[] {
        const given = [this.buildSearchEntryValue(options)].flat();
        return given.flatMap((raw) => {
          const value = stripHtmlSimple(raw?.value?.toLowerCase()).slice(0, LONG_TEXT_LIMIT);
          if (!raw || isBlank(value)) return [];
          const { _id = this._id, ref = this.collectionName, tags } = raw;
          return [{ _id, ref, value, ...(tags && { tags }) }];
        });
      }
    };

export default createsSearchEntries;
