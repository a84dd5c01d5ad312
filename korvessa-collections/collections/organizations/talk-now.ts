/*
 * Builds the collection that holds calls to a booth's staff. `stored` brings together a name, a
 * schema and the record class `Call`, and `mix` makes one base class out of that and the mixins.
 * The class body is empty, so what the collection can do comes from the mixins and from the
 * queries handed to `queryable2`. `staff.ts` reaches the calls by the same name constant, through
 * `getCollection`.
 */
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import countInvalidatable from "korvessa-collections/collections/mixins/count-invalidatable";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import searchable from "korvessa-collections/collections/mixins/searchable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import Call from "korvessa-collections/models/organizations/talk-now";
import * as talkNowQueries from "korvessa-collections/query-builders/organizations/talk-now";
import { organizationTalkNowSchema } from "korvessa-schema/models/organizations/talk-now";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Calls to the staff of a booth. */
class TalkNowCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.ORGANIZATIONS_TALK_NOW,
    schema: organizationTalkNowSchema,
    record: Call,
    associations: {
      meeting: COLLECTIONS_NAMES.MEETINGS,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  redisNamespaceble,
  queryable2(talkNowQueries),
  persistable,
  countInvalidatable(),
  searchable(),
) {}

/**
 * Merges a key into the registry's `Collections` interface. This is for the type checker alone and
 * is gone at run time; the `builder` call below is what runs.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "organizations-talk-now": TalkNowCollection;
  }
}

export const OrganizationTalkNow = builder(TalkNowCollection, COLLECTIONS_NAMES.ORGANIZATIONS_TALK_NOW);
