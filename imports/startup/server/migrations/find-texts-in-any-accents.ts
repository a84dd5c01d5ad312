import indexes from "korvessa-collections/indexes";
import type { Migration } from "korvessa-platform/store/migrations";

/**
 * Texts were found only with the accents with which they are stored: opening a collection makes its index of texts anew.
 * Nobody is served before that is done, since each search would look through all documents until then.
 */
export const findTextsInAnyAccents: Migration = {
  number: 7,
  name: "find texts however their accents are typed",
  async run(store) {
    for (const [name, declared] of Object.entries(indexes)) {
      if (!declared.text) continue;
      store.open(name, declared);
      await store.indexed(name);
    }
  },
};
