/*
 * Turns campaigns that wait or have fallen due into jobs that send them. A pass of the worker
 * takes the queued ones first, which get a job at once, and then the scheduled ones, whose last
 * time before now is compared with `lastRanAt`. Both ways end in `createExecutionJob`, which reads
 * the campaign again and creates no job beside an incomplete one. The record of what was sent is
 * thus the campaign's `lastRanAt` and its jobs; the class keeps no state of its own.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Selector } from "korvessa-platform/documents/types";
import { MethodError } from "korvessa-platform/errors";
import { randomId } from "korvessa-platform/random";
import type Campaign from "korvessa-collections/models/communication/campaign";
import {
  type CampaignSchedule,
  occurrencesAround,
} from "korvessa-communication/src/campaign-schedule-converter";
import moment, { type Moment } from "korvessa-utilities/common/dates";
import { logCommunication } from "korvessa-utilities/common/logs/communication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

/**
 * Both empty values mean that there is no such time: a schedule without a fitting time gives null,
 * a campaign never sent gives undefined.
 */
type Time = Moment | null | undefined;

const campaigns = () => getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS);
const toMoment = (date: Date | undefined): Moment | null => (date ? moment(date) : null);

/**
 * Decides which campaigns are sent now. What a pass has read still holds when it creates a job, so any number of
 * servers may run it.
 */
export class CampaignScheduler {
  /**
   * Passes need not hit a time exactly. A time that came between two of them is found by the later
   * one, because it looks back from now.
   */
  static worker(): void {
    CampaignScheduler.createJobQueuedCampaigns();
    CampaignScheduler.createJobScheduledCampaigns();
  }

  /** For all that wait to be sent, or those that fulfil the selector. */
  static createJobQueuedCampaigns(among?: Selector): void {
    // Under `mayRepeat` the function must bear being run again. It reads the campaigns anew and
    // collects nothing in variables outside itself; keep it so.
    atomic(
      () =>
        CampaignScheduler.forEachQueuedCampaign((campaign) => {
          const { _id, communityId } = campaign;
          // `createExecutionJob` would also stop here, but silently. Asking first gives the skip
          // its own log line and keeps the one below from announcing a job that is not created.
          if (campaign.hasIncompleteJob()) {
            logCommunication(`Skipped scheduling campaign as already has an incomplete job. ${_id}`);
            return;
          }
          logCommunication(`Campaign ${_id} in community ${communityId} scheduled for NOW`);
          CampaignScheduler.createExecutionJob(communityId, _id);
        }, among),
      { mayRepeat: true },
    );
  }

  static createJobScheduledCampaigns(): void {
    atomic(
      () =>
        CampaignScheduler.forEachScheduledCampaign((campaign) => {
          // While a job is under way the campaign is left alone, so `#follow` cannot mark it
          // complete in the meantime.
          if (campaign.schedule && !campaign.hasIncompleteJob())
            CampaignScheduler.#follow(campaign, campaign.schedule);
        }),
      { mayRepeat: true },
    );
  }

  /**
   * Times that were missed are not made up one by one. If a daily campaign last ran on Apr 1 and
   * the next pass comes on Apr 4 at 10:00, only Apr 4 09:00 is compared, and one job is created.
   */
  static #follow(campaign: Campaign, schedule: CampaignSchedule): void {
    const { _id, communityId } = campaign;
    const now = moment();
    const next = CampaignScheduler.getNextDateFromSchedule(schedule, now);
    const previous = CampaignScheduler.getPrevDateFromSchedule(schedule, now);
    const lastRan = campaign.lastRanAt ? moment(campaign.lastRanAt) : undefined;
    // This has to be asked before `next`. A campaign with a single time at 09:00 has no next one
    // at 09:01, and would be completed unsent if that were looked at first.
    if (CampaignScheduler.shouldCreateJob(lastRan, previous)) {
      logCommunication(`Campaign ${_id} in community ${communityId}`);
      logCommunication(`Current Time ${now.toISOString()}`);
      logCommunication(`Previous Scheduled Time ${previous?.toISOString()}`);
      logCommunication(`Last Ran At ${lastRan?.toISOString()}`);
      CampaignScheduler.createExecutionJob(communityId, _id);
    } else if (!campaign.failure && campaign.findOpenRun()) {
      // Somebody has paused it and lets it go on.
      CampaignScheduler.createExecutionJob(communityId, _id);
    } else if (next) logCommunication("Skipping, the campaign not due yet.");
    else {
      // Also reached by a schedule that has no times at all, such as one that ends before it
      // starts.
      campaign.setComplete();
      logCommunication("Completing, the campaign has finished running.");
    }
  }

  /** Has the campaign sent, unless that is under way. */
  static createExecutionJob(communityId: string, campaignId: string): void {
    atomic(
      () => {
        // Looking for both ids keeps a caller from starting a campaign of another community.
        const campaign = campaigns().findOne({ _id: campaignId, communityId });
        if (!campaign)
          throw new MethodError(NOT_FOUND_ERROR, "There is no such campaign in this event", { campaignId });
        if (campaign.hasIncompleteJob()) return;
        const params = { communityId, campaignId, campaignRunId: randomId() };
        getCollection("jobs").create(JOB_TYPES.EXECUTE_CAMPAIGN, params, { priority: "high", retry: 2 });
        logCommunication(`Created job for campaign ${campaignId}`);
      },
      { mayRepeat: true },
    );
  }

  /** The last time before the date at which the schedule has the campaign sent. */
  static getPrevDateFromSchedule(schedule: CampaignSchedule, date: Moment): Moment | null {
    // The times come in ascending order, so the last one that fits is the nearest.
    const times = occurrencesAround(schedule, date.toDate());
    return toMoment(times.findLast((time) => date.isAfter(time)));
  }

  static getNextDateFromSchedule(schedule: CampaignSchedule, date: Moment): Moment | null {
    const times = occurrencesAround(schedule, date.toDate());
    return toMoment(times.find((time) => date.isBefore(time)));
  }

  static isFirstRun(lastRan: Time, previous: Time): boolean {
    return !lastRan && Boolean(previous);
  }

  /**
   * Sent on Apr 1 at 09:02, a daily campaign is not due for Apr 1 09:00, but is for Apr 2 09:00.
   */
  static isScheduleDue(lastRan: Time, previous: Time): boolean {
    return Boolean(lastRan && previous && lastRan.isBefore(previous));
  }

  /**
   * Both cases need a previous time, so nothing is due before the schedule's start.
   */
  static shouldCreateJob(lastRan: Time, previous: Time): boolean {
    return (
      CampaignScheduler.isFirstRun(lastRan, previous) || CampaignScheduler.isScheduleDue(lastRan, previous)
    );
  }

  /** Whether one of its times has come since it was last sent. */
  static isDue({ schedule, lastRanAt }: Campaign): boolean {
    // A campaign without a schedule is sent by way of the queue and is never due in this sense.
    if (!schedule) return false;
    const previous = CampaignScheduler.getPrevDateFromSchedule(schedule, moment());
    return CampaignScheduler.shouldCreateJob(toMoment(lastRanAt), previous);
  }

  static forEachScheduledCampaign(callback: (campaign: Campaign) => void): void {
    campaigns().getScheduledCampaigns().forEach(callback);
  }

  static forEachQueuedCampaign(callback: (campaign: Campaign) => void, among?: Selector): void {
    campaigns().getQueuedCampaigns(among).forEach(callback);
  }
}
