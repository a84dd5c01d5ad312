import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import { methodCacheable } from "korvessa-collections/collections/mixins/method-cacheable";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import virtualAttributes from "korvessa-collections/collections/mixins/virtual/virtual-attributes";
import { mix } from "korvessa-collections/helpers/mix";
import Person from "korvessa-collections/models/people/person";
import * as peopleQueries from "korvessa-collections/query-builders/people";
import personSchema from "korvessa-schema/models/people/person";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Everybody who has a user, once in each account. */
class People extends mix(
  stored({
    name: COLLECTIONS_NAMES.PEOPLE,
    schema: personSchema,
    record: Person,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  sampleable,
  redisNamespaceble,
  queryable2(peopleQueries),
  virtualAttributes({ attributes: ["_profile", "_email"] }),
  persistable,
  removable,
  methodCacheable({ ttl: 30_000 }, "findOne"),
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    people: People;
  }
}

export const PeopleCollection = builder(People, COLLECTIONS_NAMES.PEOPLE);

export default PeopleCollection;
