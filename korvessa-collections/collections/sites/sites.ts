/*
 * Stores the sites of communities and finds the right one for a request. A site is picked by its
 * community and type; the type comes either from the first part of the host name or is fixed to
 * the event app. The host thus decides between the two faces, not the community, which callers
 * must already know.
 */
import type { FieldChoice } from "korvessa-platform/documents/types";
import { SITES } from "korvessa-utilities/constants/sites";
import { hostNameOf } from "korvessa-utilities/lib/host-name";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import Site from "korvessa-collections/models/site";
import * as sitesQueries from "korvessa-collections/query-builders/sites";
import siteSchema from "korvessa-schema/models/sites/site";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The event app and the website of each community. */
class SitesCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.SITES,
    schema: siteSchema,
    record: Site,
    associations: {
      mainLayout: COLLECTIONS_NAMES.WIDGET_CONFIGS,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  queryable2(sitesQueries),
  persistable,
  emitEvent,
) {
  /** The face that a community shows at this host. */
  findOneByHost(host: string, communityId: string, fields?: FieldChoice): Site | undefined {
    // Just the part before the first dot counts: "demo.example.org" gives "demo". A host that
    // cannot be read gives an empty label instead of an error.
    const [label = ""] = (hostNameOf(host) ?? "").split(".");
    const { WEBSITE, EVENT_APP } = SITES;
    // Whatever lacks the website's suffix is taken for the event app, so an unfamiliar host still
    // leads to a type. The suffix must end the first label; further on in the host it has no
    // effect.
    const { type } = label.endsWith(WEBSITE.subdomainSuffix) ? WEBSITE : EVENT_APP;
    // The result is undefined when the community has no site of this type; there is no falling
    // back to the other. `fields` limits what is read, so a site fetched that way may lack the
    // rest.
    return this.findOne({ communityId, type }, { fields });
  }

  /** The event app, given its community or that one's id. */
  findDefault(community: string | Readonly<{ _id: string }>): Site | undefined {
    // Both forms come down to the id, so a caller that holds the community need not unpack it.
    const communityId = typeof community === "string" ? community : community._id;
    return this.findOne({ communityId, type: SITES.EVENT_APP.type });
  }
}

/**
 * Adds to the registry's types, so that `getCollection("sites")` is known to offer the two
 * finders; it has no effect at run time.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    sites: SitesCollection;
  }
}

/**
 * Runs on import, so loading this module is enough to build the collection.
 */
export const Sites = builder(SitesCollection, COLLECTIONS_NAMES.SITES);
