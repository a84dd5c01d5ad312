/*
 * Defines the stored collection of layouts, with all its behaviour taken from the mixins and the
 * query builders; the class body adds nothing. Unlike the campaigns it names no record class of
 * its own and overrides no hook.
 */
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import * as contentLayoutsQueries from "korvessa-collections/query-builders/communication/content-layouts";
import contentLayoutSchema from "korvessa-schema/models/communication/content-layout/content-layout";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What stands around the content of campaigns. */
class ContentLayoutsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.COMMUNICATION_CONTENT_LAYOUTS,
    schema: contentLayoutSchema,
  }),
  hooks,
  common,
  timestampable,
  aggregatable,
  redisNamespaceble,
  queryable2(contentLayoutsQueries),
  removable,
) {}

/**
 * Merged into the registry's interface at compile time, so that getCollection answers this type
 * for the name. It has no effect at run time.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "communication-contentLayouts": ContentLayoutsCollection;
  }
}

/**
 * The builder is given the same name constant as stored above; the two must agree, since callers
 * look the collection up by that name.
 */
export default builder(ContentLayoutsCollection, COLLECTIONS_NAMES.COMMUNICATION_CONTENT_LAYOUTS);
