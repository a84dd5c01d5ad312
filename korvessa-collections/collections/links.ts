/*
 * Defines the links collection, registers its type as "links" and exports the built instance both
 * by name and as the default. Its behaviour comes from the mixins; the class only narrows the
 * signature of insert and leaves the work to the inherited method.
 */
import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import Link from "korvessa-collections/models/link";
import * as linksQueries from "korvessa-collections/query-builders/links";
import linkSchema from "korvessa-schema/models/link";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The links that pages and widgets lead to. */
class Links extends mix(
  stored({
    name: COLLECTIONS_NAMES.LINKS,
    schema: linkSchema,
    record: Link,
  }),
  hooks,
  common,
  timestampable,
  redisNamespaceble,
  queryable2(linksQueries),
) {
  /** Answers the id or throws, also when there is a callback. */
  override insert(document: NewDocument, options?: WriteOptions): string {
    // Just these two arguments are handed on, so a callback given as a third one would not reach
    // the inherited insert. Callers use the returned id and catch what is thrown.
    return super.insert(document, options);
  }
}

/**
 * Merges into the registry's interface, so that the key has the type of this class. It has no
 * effect at run time.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    links: Links;
  }
}

export const LinksCollection = builder(Links, COLLECTIONS_NAMES.LINKS);

export default LinksCollection;
