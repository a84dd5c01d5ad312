/*
 * Saves filters and sees to it that a list, a campaign or the game, once given a filter, uses no
 * other in its community. Who uses a filter is kept in the filter itself: ids in widgetConfigIds
 * and campaignIds, and a flag for the game. createOrUpdate writes the filter, takes its users off
 * the others through #detach and only then enters them in it; unset runs #detach alone. One filter
 * can serve several users at once, so it outlives the loss of any of them.
 */
import type { Cursor } from "korvessa-platform/collection/cursor";
import { atomic } from "korvessa-platform/collection/tables";
import type { Selector } from "korvessa-platform/documents/types";
import { MethodError } from "korvessa-platform/errors";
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
import { Filter } from "korvessa-collections/models/filter";
import * as filtersQueries from "korvessa-collections/query-builders/filters";
import filterSchema, { type Filter as FilterFields } from "korvessa-schema/models/filters";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";

/** Who uses a filter: a list, a campaign for its audience, or the game for its players. */
type Use = Readonly<{
  /**
   * A null, empty or absent value means that this kind of user is not concerned, and its filters
   * stay as they are.
   */
  widgetConfigId?: string | null | undefined;
  campaignId?: string | null | undefined;
  isGamePlayerSelector?: boolean | null | undefined;
  communityId: string;
}>;

/** What a form says of a filter, which it may only rename. */
type GivenFilter = Partial<Omit<FilterFields, "communityId">> & Readonly<{ _id?: string | null | undefined }>;

/** Filters that administrators have saved for lists, audiences and the game. */
class FiltersCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.FILTERS,
    schema: filterSchema,
    record: Filter,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  queryable2(filtersQueries),
  persistable,
  emitEvent,
) {
  /**
   * A plain value matches an array field that contains it. The search goes by this id alone,
   * without a community.
   */
  findByWidgetConfigId(widgetConfigId: string): Cursor<Filter> {
    return this.find({ widgetConfigIds: widgetConfigId });
  }

  /** Who plays. Without it everybody does. */
  findForGame(communityId: string): Filter | undefined {
    return this.findOne({ communityId, isGamePlayerSelector: true });
  }

  /** Saves a filter for its user, who from then on uses no other one. */
  createOrUpdate({
    _id,
    widgetConfigId,
    campaignId,
    isGamePlayerSelector,
    communityId,
    ...fields
  }: GivenFilter & Use): Filter | undefined {
    return atomic(() => {
      // A missing or null _id makes a new filter.
      const id = _id ?? this.insert({ ...fields, communityId });
      const own = { _id: id, communityId };
      // The check comes before #detach, so an _id that is unknown or of another community throws
      // before any filter loses its user.
      if (_id && this.update(own, { $set: fields }) === 0)
        throw new MethodError(NOT_FOUND_ERROR, "There is no such filter in this event", { _id });
      // The saved filter itself is spared, so that it does not lose a user only to get it back
      // below.
      this.#detach({ widgetConfigId, campaignId, isGamePlayerSelector, communityId }, { _id: { $ne: id } });
      const $addToSet = {
        ...(widgetConfigId && { widgetConfigIds: widgetConfigId }),
        ...(campaignId && { campaignIds: campaignId }),
      };
      // A filter saved for the game alone, or for nobody, has no ids to add, and no empty
      // $addToSet is sent.
      if (Object.keys($addToSet).length > 0) this.update(own, { $addToSet });
      // A false or absent flag does not take an earlier mark off; that is left to #detach.
      if (isGamePlayerSelector) this.update(own, { $set: { isGamePlayerSelector } });
      return this.findOne(own);
    });
  }

  /** Its user goes on without a filter. The filter stays for others. */
  unset(use: Use): void {
    atomic(() => this.#detach(use));
  }

  /**
   * Takes the given users off the filters that "among" picks, by default those of the whole
   * community.
   */
  #detach(
    { widgetConfigId, campaignId, isGamePlayerSelector, communityId }: Use,
    among: Selector = {},
  ): void {
    const multi = { multi: true };
    // communityId comes last, so "among" cannot lead the search to another community.
    const used = { ...among, communityId };
    if (widgetConfigId) {
      const widgetConfigIds = widgetConfigId;
      // For a list w, a filter with [w, x] keeps [x], and filters without w are not selected. The
      // multi option lets the update reach more than one filter.
      this.update({ ...used, widgetConfigIds }, { $pull: { widgetConfigIds } }, multi);
    }
    if (campaignId) {
      const campaignIds = campaignId;
      this.update({ ...used, campaignIds }, { $pull: { campaignIds } }, multi);
    }
    // The field is removed, not set to false; findForGame looks for true and so no longer finds
    // the filter.
    if (isGamePlayerSelector)
      this.update({ ...used, isGamePlayerSelector: true }, { $unset: { isGamePlayerSelector: "" } }, multi);
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    filters: FiltersCollection;
  }
}

const Filters = builder(FiltersCollection, COLLECTIONS_NAMES.FILTERS);

export default Filters;
