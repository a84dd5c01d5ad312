/*
 * Stores whom members want to meet, and gives each new wish a place in its requester's list.
 * Mixins supply storage, queries, hooks and removal; the class itself steps in before an insert,
 * works out `order` from the wishes already stored and hands the completed document on to the
 * mixins. The type declaration lets `getCollection` return this class under its name.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, { type BeforeInsert } from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import WantToMeet from "korvessa-collections/models/meetings/want-to-meet";
import { queryBuilders } from "korvessa-collections/query-builders/meetings/want-to-meet";
import wantToMeetSchema from "korvessa-schema/models/meetings/want-to-meet";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Whom members want to meet. */
class WantToMeetRequests extends mix(
  stored({
    name: COLLECTIONS_NAMES.WANT_TO_MEET,
    schema: wantToMeetSchema,
    record: WantToMeet,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  queryable2(queryBuilders),
  persistable,
  removable,
) {
  /** A new wish goes to the end of its owner's list, unless it names another place. */
  override beforeInsert(...[document, options, context]: BeforeInsert): NewDocument {
    const { requesterId, order } = document;
    // Zero is falsy and so means the end of the list, just like no order; a negative one becomes
    // 0. Wishes already there do not move, so two can share a place.
    const place = order ? Math.max(Number(order), 0) : this.#endOfList(requesterId);
    return super.beforeInsert({ ...document, order: place }, options, context);
  }

  #endOfList(requesterId: unknown): number {
    // Goes by the highest place and not by the number of wishes, since places may have gaps: 0, 1
    // and 7 give 8. An empty list begins at 0.
    const last = this.findOne({ requesterId }, { sort: { order: -1 } });
    return last ? last.order + 1 : 0;
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "meetings-wantToMeet": WantToMeetRequests;
  }
}

export const WantToMeetCollection = builder(WantToMeetRequests, COLLECTIONS_NAMES.WANT_TO_MEET);

export default WantToMeetCollection;
