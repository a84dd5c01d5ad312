/*
 * Keeps the log of one recipient up to date while a campaign is sent. Every write goes through
 * #change, which adds the community and turns the number of updated records into a yes or no.
 * Completion goes by way of update and so is not pushed to Redis; errors go to #change directly,
 * with its default options.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { WriteOptions } from "korvessa-platform/collection/collection";
import type { Modifier } from "korvessa-platform/documents/types";
import { mix } from "korvessa-collections/helpers/mix";
import { timeInCommunity } from "korvessa-collections/models/communication/time-in-community";
import communityOwned from "korvessa-collections/models/mixins/community-owned";
import { recordOf } from "korvessa-collections/models/record";
import campaignRunLogSchema, {
  type CampaignRunLog as LogFields,
} from "korvessa-schema/models/communication/campaign-run/campaign-run-log";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Moment } from "korvessa-vendor/moment-timezone";

/**
 * An error gives its stack, a string stays as it is, and other values become JSON, so that thrown
 * plain objects can be read too.
 */
function textOf(error: unknown): string {
  if (error instanceof Error && error.stack) return error.stack;
  return typeof error === "string" ? error : JSON.stringify(error);
}

/** What one recipient got of one sending. What changes it answers whether it is still there. */
export default class CampaignRunLog extends mix(recordOf(campaignRunLogSchema), communityOwned()) {
  get completedAtInTimeZone(): Moment | undefined {
    return timeInCommunity(this.communityId, this.completedAt);
  }

  /** Nobody hears of it at once: a run writes thousands of these. */
  update(fields: Partial<LogFields>): boolean {
    return this.#change({ $set: fields }, { pushToRedis: false });
  }

  setComplete(fields: Partial<LogFields> = {}): boolean {
    // The time comes after the caller's fields, so a completedAt among them can't replace it.
    return this.update({ ...fields, completedAt: new Date() });
  }

  /** Notes what went wrong, and with what kind of work. */
  addError(kind: string | undefined, error: unknown, isLogged = true): boolean {
    // Callers may pass on whatever they have: without an error nothing is written, and the answer
    // is false.
    if (!error) return false;
    const text = textOf(error);
    if (isLogged) _console.error(text);
    // The kind "push" with the text "Timed out" gives "PUSH:", an empty line and "Timed out".
    const entry = `${(kind ?? "unknown").toUpperCase()}:\n\n${text}`;
    // Keeps this copy in step without reading it again. The list is a new one, so an array that
    // others hold doesn't change.
    Object.assign(this, { errors: [...(this.errors ?? []), entry] });
    // Pushes the one entry and doesn't store the whole list, which could overwrite entries that
    // this copy has not seen.
    return this.#change({ $push: { errors: entry } });
  }

  #change(modifier: Modifier, options: WriteOptions = {}): boolean {
    const { _id, communityId } = this;
    const logs = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUN_LOGS);
    return logs.update(_id, modifier, { communityId, ...options }) > 0;
  }
}
