/*
 * Puts together the collection of interface wordings entirely from mixins; the class adds no
 * methods of its own. General wordings and those of a community lie side by side in it, told apart
 * by whether they have a communityId. The schema, the queries and the record type come from their
 * own modules, so a change to what a wording must contain belongs there.
 */
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { bundleTimestampable } from "korvessa-collections/collections/mixins/bundle-timestampable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import searchable from "korvessa-collections/collections/mixins/searchable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import Term from "korvessa-collections/models/term";
import { termsQueries } from "korvessa-collections/query-builders/terms";
import { termsSchema } from "korvessa-schema/models/terms";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TIMESTAMP_BUNDLES } from "korvessa-utilities/constants/timestamp-bundles";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";

/** The wording of the interface: one for everybody, and what communities have put in its place. */
class Terms extends mix(
  stored({ name: COLLECTIONS_NAMES.TERMS, schema: termsSchema, record: Term }),
  aggregatable,
  hooks,
  common,
  timestampable,
  persistable,
  redisNamespaceble,
  queryable2(termsQueries),
  searchable(),
  bundleTimestampable([TIMESTAMP_BUNDLES.INITIAL_DATA]),
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    /**
     * The types list both names everywhere, but the search collection is built only where isAdmin
     * holds. Elsewhere TermsCollectionSearch is false, so code that is shared with other sites has
     * to check it before use.
     */
    terms: Terms;
    "terms-admin-search": Terms;
  }
}

/**
 * Built whether or not isAdmin holds, and given to the search collection as its third argument.
 */
export const TermsCollection = builder(Terms, COLLECTIONS_NAMES.TERMS);

/** Takes the results of a search. Only the admin site searches for wordings. */
export const TermsCollectionSearch =
  isAdmin && builder(Terms, COLLECTIONS_NAMES.TERMS_ADMIN_SEARCH, TermsCollection);
