/*
 * Defines the collection of images and makes its one instance when the module is loaded. `stored`
 * supplies the schema and turns documents into `Image` records for readers, and the mixins lay
 * further behaviour over that. `findOne` goes through `methodCacheable` with a ttl, so code that
 * needs the latest state of an image should keep in mind that an answer may have been remembered.
 */
import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks from "korvessa-collections/collections/mixins/hooks";
import { methodCacheable } from "korvessa-collections/collections/mixins/method-cacheable";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import Image from "korvessa-collections/models/image";
import * as imagesQueries from "korvessa-collections/query-builders/images";
import imageSchema from "korvessa-schema/models/image";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The pictures that administrators and members have added. */
class Images extends mix(
  stored({
    name: COLLECTIONS_NAMES.IMAGES,
    schema: imageSchema,
    record: Image,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  redisNamespaceble,
  queryable2(imagesQueries),
  persistable,
  methodCacheable({ ttl: 30_000 }, "findOne"),
  emitEvent,
) {
  /** Answers the id or throws, also when there is a callback. */
  override insert(document: NewDocument, options?: WriteOptions): string {
    // Hands everything on unchanged; the override is there for its signature, which promises
    // callers a string.
    return super.insert(document, options);
  }
}

/**
 * Merges into the registry's interface, so that `getCollection("images")` is known to answer this
 * class.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    images: Images;
  }
}

/**
 * The name is passed on to the constructor, where it also becomes the name of the stored
 * collection.
 */
export const ImagesCollection = builder(Images, COLLECTIONS_NAMES.IMAGES);

/**
 * The same instance as the named export, so both ways of importing share one collection.
 */
export default ImagesCollection;
