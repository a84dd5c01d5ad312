/*
 * Defines the collection of API keys and the two steps by which a community gets its keys.
 * generateKeys makes one key for each entry in RIGHTS without storing anything, and insertKeys
 * stores such keys for a community. Between the two the caller holds the keys.
 */
import { randomSecret } from "korvessa-platform/random";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import { apiKey } from "korvessa-schema/models/api-key";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { type Action, CRUD } from "korvessa-utilities/constants/permissions";
import { valuesOf } from "korvessa-utilities/constants/table";

/** A key that may only look, and one that may change things. */
const RIGHTS = [
  { scope: "read", can: [CRUD.READ] },
  { scope: "write", can: valuesOf(CRUD) },
];

type NewKey = Readonly<{ token: string; scope: string; can: readonly Action[] }>;

/** Keys with which other programs work with a community's data. */
class ApiKeysCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.API_KEYS,
    schema: apiKey,
  }),
  hooks,
  common,
  timestampable,
  redisNamespaceble,
) {
  generateKeys(): NewKey[] {
    // Each call draws new secrets, so the array to be stored must be the very one whose tokens are
    // handed on; a second call would give different tokens.
    return RIGHTS.map((rights) => ({ ...rights, token: randomSecret() }));
  }

  insertKeys(keys: readonly NewKey[], communityId: string): void {
    // Adds the community to each key and inserts them one by one, so two generated keys become two
    // documents; an empty list stores nothing.
    for (const key of keys) this.insert({ ...key, communityId });
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "api-keys": ApiKeysCollection;
  }
}

export const ApiKeys = builder(ApiKeysCollection, COLLECTIONS_NAMES.API_KEYS);
