import { readJson } from "imports/manage/read-json";
import { TEXT_IDS } from "imports/manage/text-ids";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type Community from "korvessa-collections/models/communities/community";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** By the ids of their messages. Null brings the usual words back. */
type Words = ReadonlyMap<string, string | null>;

/** Fails before anything is changed when a message would have no words, or there is none of that id. */
export function readWords(file: string): Words {
  const words = new Map<string, string | null>();
  for (const [key, text] of Object.entries(readJson(file))) {
    // Words that an earlier version has known can always be taken back.
    if (text !== null && !TEXT_IDS.has(key)) throw new Error(`No text of the pages has the id "${key}"`);
    if (text !== null && (typeof text !== "string" || !text.trim()))
      throw new Error(`"${key}" needs a text, or null for the usual one`);
    words.set(key, text);
  }
  return words;
}

/** Puts an event's own words in the place of the usual ones. */
export function changeWords({ _id: communityId }: Community, words: Words): void {
  const terms = getCollection(COLLECTIONS_NAMES.TERMS);
  atomic(() => {
    for (const [key, customTerm] of words) {
      const term = { communityId, key, locale: "en" };
      terms.remove(term);
      if (customTerm !== null) terms.insert({ ...term, customTerm });
    }
  });
}
