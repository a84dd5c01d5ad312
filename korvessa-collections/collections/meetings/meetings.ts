import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import searchable from "korvessa-collections/collections/mixins/searchable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import virtualAttributes from "korvessa-collections/collections/mixins/virtual/virtual-attributes";
import { mix } from "korvessa-collections/helpers/mix";
import Meeting from "korvessa-collections/models/meetings/meeting";
import * as meetingsQueries from "korvessa-collections/query-builders/meetings";
import meetingSchema from "korvessa-schema/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Everything that takes place: sessions, private meetings, calls to a booth, trade shows. */
class MeetingsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.MEETINGS,
    schema: meetingSchema,
    record: Meeting,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  sampleable,
  redisNamespaceble,
  queryable2(meetingsQueries),
  virtualAttributes({ attributes: ["_peopleRoles", "_updatingZemloData"] }),
  trackable(),
  persistable,
  removable,
  searchable(),
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    meetings: MeetingsCollection;
    "meetings-search": MeetingsCollection;
  }
}

export const Meetings = builder(MeetingsCollection, COLLECTIONS_NAMES.MEETINGS);

export default Meetings;

/** Takes the results of a search, beside what else the browser has. */
export const MeetingsSearch = builder(MeetingsCollection, COLLECTIONS_NAMES.MEETINGS_SEARCH, Meetings);
