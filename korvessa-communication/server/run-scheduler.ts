import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { startup } from "korvessa-platform/startup";
import { onStop } from "korvessa-platform/web/stopping";
import { sendMeetingReminders } from "korvessa-communication/server/send-meeting-reminders";
import { CampaignScheduler } from "korvessa-communication/src/campaign-scheduler";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

/** How exactly schedules are kept, in milliseconds. */
const LOOK_EVERY = 30_000;

/** One campaign that cannot be read must not end the server, nor the sending of others at the next time. */
function attempt(work: () => void): void {
  try {
    work();
  } catch (error) {
    console.error("Campaigns could not be scheduled:", error);
  }
}

/** Has queued campaigns sent at once, scheduled ones at their times, and meetings remembered. Answers the function that ends it. */
export function runScheduler(): () => void {
  const { table } = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS);
  const queued = {
    selector: { status: CAMPAIGN_STATUS.QUEUED, schedule: null },
    fields: { _id: 1 },
  } as const;
  // Each is looked at once: thousands may wait while a busy discussion sends its mails.
  let added: string[] = [];
  let isStopped = false;
  const sendAdded = (): void => {
    const _id = { $in: added };
    added = [];
    if (!isStopped) attempt(() => CampaignScheduler.createJobQueuedCampaigns({ _id }));
  };
  const unwatch = table.observe(queued, {
    added: ({ _id }) => {
      if (added.push(_id) === 1) setImmediate(sendAdded);
    },
  });
  const timer = setInterval(() => {
    attempt(() => CampaignScheduler.worker());
    attempt(sendMeetingReminders);
  }, LOOK_EVERY).unref();
  return () => {
    isStopped = true;
    clearInterval(timer);
    unwatch();
  };
}

handleJobs(JOB_TYPES.SCHEDULE_CAMPAIGNS, () => CampaignScheduler.worker());

startup(() => onStop("the campaigns' scheduler", runScheduler()));
