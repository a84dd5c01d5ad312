import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import { apiKey } from "korvessa-schema/models/api-key";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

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
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "api-keys": ApiKeysCollection;
  }
}

export const ApiKeys = builder(ApiKeysCollection, COLLECTIONS_NAMES.API_KEYS);

export default ApiKeys;
