/*
 * Follows one sending from its start, with the number of recipients, to its end. The content is
 * held in memory for the time of the sending, while progress is written through #change, which
 * limits the update to the run's community. A run ends by one of two ways, with an audience or
 * without, and both set completedAt, by which a campaign tells an open run from a finished one.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { WriteOptions } from "korvessa-platform/collection/collection";
import type { Modifier } from "korvessa-platform/documents/types";
import { mix } from "korvessa-collections/helpers/mix";
import { timeInCommunity } from "korvessa-collections/models/communication/time-in-community";
import communityOwned from "korvessa-collections/models/mixins/community-owned";
import { recordOf } from "korvessa-collections/models/record";
import campaignRunSchema from "korvessa-schema/models/communication/campaign-run/campaign-run";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Moment } from "korvessa-vendor/moment-timezone";

/**
 * Looked up at each call, so that importing this module doesn't need the collection to be
 * registered yet.
 */
const collection = () => getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUNS);

/** One sending of a campaign. What changes it answers whether it is still there. */
export default class CampaignRun extends mix(recordOf(campaignRunSchema), communityOwned()) {
  /** What is being sent; not stored. */
  shortFormContent?: unknown;
  longFormContent?: unknown;

  /**
   * Undefined on the server, and for a run that has no ranAt.
   */
  get ranAtInTimeZone(): Moment | undefined {
    return timeInCommunity(this.communityId, this.ranAt);
  }

  setStarted(total: number): boolean {
    // One object serves both the copy and the store, so that the two have the same start time.
    const started = { startedAt: new Date(), total };
    Object.assign(this, started);
    return this.#change({ $set: started });
  }

  /**
   * Returns the run, so that calls can be chained. A run read again from the store has no content.
   */
  setShortFormContent(content: unknown): this {
    this.shortFormContent = content;
    return this;
  }

  setLongFormContent(content: unknown): this {
    this.longFormContent = content;
    return this;
  }

  /**
   * Writes both numbers as 0 itself and so needs no count of the logs.
   */
  setCompleteWithoutAudience(): boolean {
    return this.#change({ $set: { sent: 0, total: 0, completedAt: new Date() } });
  }

  setComplete(): boolean {
    // Asked for before completedAt is written, while the run still counts as open.
    collection().updateCampaignRunStats([this._id]);
    return this.#change({ $set: { completedAt: new Date() } }, { pushToRedis: true });
  }

  /** The push service tells by this id what has become of its messages. */
  addPushNotificationId(id: string): boolean {
    // Adds to the list, so a run sent in several parts keeps the id of each.
    return this.#change({ $push: { "externalReferences.pushNotificationIds": id } });
  }

  #change(modifier: Modifier, options: WriteOptions = {}): boolean {
    const { _id, communityId } = this;
    return collection().update(_id, modifier, { communityId, ...options }) > 0;
  }
}
