import { findCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { isServer } from "korvessa-platform/environment";
import { type Fields, isFields } from "korvessa-platform/ejson";
import type { ClassOf } from "korvessa-collections/helpers/mix";
import type {
  Identified,
  SearchEntry,
} from "korvessa-collections/models/mixins/searchable/creates-search-entries";
import { logSearchCache } from "korvessa-utilities/common/logs/search-cache";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isEqual } from "korvessa-vendor/lodash";

/** Asks to build a record's entries anew: all, or those of one related record; with `clearAll` from nothing. */
export type RefreshRequest = Readonly<{
  clearAll?: boolean | undefined;
  searchCacheEntryId?: string | undefined;
}>;

/** Entries as record classes give them: in lists within lists, some of them empty. */
type GivenEntries = SearchEntry | null | undefined | readonly GivenEntries[];

type Entries = readonly SearchEntry[];

const isList = (given: GivenEntries): given is readonly GivenEntries[] => Array.isArray(given);

function flatten(given: GivenEntries): SearchEntry[] {
  if (isList(given)) return given.flatMap(flatten);
  return given && given.value.trim() !== "" ? [given] : [];
}

const isEntry = (value: unknown): value is SearchEntry =>
  isFields(value) && typeof value["value"] === "string";

type GivenIds = Readonly<{ _id: string }> | null | undefined | readonly GivenIds[];

const isIdList = (given: GivenIds): given is readonly GivenIds[] => Array.isArray(given);

const idsIn = (given: GivenIds): string[] =>
  isIdList(given) ? given.flatMap(idsIn) : given ? [given._id] : [];

const tagsOf = ({ tags }: SearchEntry): readonly string[] => [tags ?? []].flat();

const isSame = (one: SearchEntry, other: SearchEntry): boolean =>
  one._id === other._id && one.ref === other.ref && isEqual(tagsOf(one), tagsOf(other));

/** The entries with another one, which takes the place of that for the same record and kind. */
function withEntry(entries: Entries, entry: SearchEntry): Entries {
  const index = entries.findIndex((present) => isSame(present, entry));
  return index === -1 ? [...entries, entry] : entries.with(index, entry);
}

/** Keeps the texts by which a record is found in its own document, `_searchCache`. */
const searchable =
  () =>
  <Base extends ClassOf<Identified>>(base: Base) =>
    class Searchable extends base {
      /** All entries of the record, or those of the related record that the options name. */
      buildSearchCache(_options: Readonly<{ searchCacheEntryId?: string | undefined }>): GivenEntries {
        return [];
      }

      updateSearchCache(request: RefreshRequest = this.#pendingRequest()): void {
        if (!isServer) return;
        const { clearAll = false, searchCacheEntryId } = request;
        const fresh = flatten(this.buildSearchCache({ searchCacheEntryId }));
        this.#change((entries) => {
          const isKept = ({ _id }: SearchEntry) =>
            searchCacheEntryId !== undefined && _id !== searchCacheEntryId;
          return fresh.reduce(withEntry, clearAll ? entries.filter(isKept) : entries);
        });
      }

      updateSearchCacheWith(entries: GivenEntries): void {
        const fresh = flatten(entries);
        this.#change((present) => fresh.reduce(withEntry, present));
      }

      addSearchCacheEntry(entry: SearchEntry): void {
        this.#change((entries) => withEntry(entries, entry));
      }

      removeSearchCacheEntry(entries?: GivenIds): void {
        if (!isServer) return;
        const ids = idsIn(entries);
        this.#change((present) => present.filter(({ _id }) => !ids.includes(_id)));
      }

      /** Removes the entries of one record, or all. */
      cleanSearchCacheEntries(entryId?: string, callback?: () => void): void {
        this.#change((entries) =>
          entryId === undefined ? [] : entries.filter(({ _id }) => _id !== entryId),
        );
        callback?.();
      }

      #pendingRequest(): RefreshRequest {
        const request: unknown = Reflect.get(this, "needsToUpdateSearchCacheData");
        return isFields(request) ? request : {};
      }

      /** Writes only when something differs, and past the hooks: what is found by changes nothing else. */
      #change(change: (entries: Entries) => Entries): void {
        const collection = findCollection(this.collectionName);
        if (!collection) return;
        atomic(() => {
          const [document] = collection.table.find({ selector: { _id: this._id }, limit: 1 });
          if (!document) return;
          const entries = entriesOf(document);
          const changed = withoutSecrets(change(entries), document);
          if (isEqual(changed, entries)) return;
          logSearchCache(`${this.collectionName} ${this._id} is found by ${changed.length} entries`);
          const { communityId } = document;
          const options = { noHooks: true, communityId, pushToRedis: false };
          collection.update(this._id, { $set: { _searchCache: changed } }, options, buildNoopThrow());
        });
      }
    };

/**
 * A private meeting is found by those who may see it, through documents of its own. Others, such as its room, are
 * everybody's to read and must not name it.
 */
function withoutSecrets(entries: Entries, { _id, meetingId }: Fields): Entries {
  const { MEETINGS } = COLLECTIONS_NAMES;
  const others = entries.filter((entry) => entry.ref === MEETINGS && ![_id, meetingId].includes(entry._id));
  if (others.length === 0) return entries;
  const selector = { _id: { $in: others.map((entry) => entry._id) }, isPrivate: true };
  const secrets = findCollection(MEETINGS)?.table.find({ selector, fields: { _id: 1 } }) ?? [];
  return entries.filter((entry) => !secrets.some((meeting) => meeting._id === entry._id));
}

const entriesOf = ({ _searchCache: entries }: Fields): Entries =>
  Array.isArray(entries) ? entries.filter(isEntry) : [];

export default searchable;
