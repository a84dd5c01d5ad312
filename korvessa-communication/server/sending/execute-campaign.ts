import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Fields } from "korvessa-platform/ejson";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { nextRetry } from "korvessa-platform/jobs/job-options";
import { takeBack } from "korvessa-collections/collections/communication/take-back";
import type Campaign from "korvessa-collections/models/communication/campaign";
import type CampaignRun from "korvessa-collections/models/communication/campaign-run";
import { addressAudience } from "korvessa-communication/server/sending/audience";
import { deliver, type Progress } from "korvessa-communication/server/sending/deliver";
import { isUsedUp } from "korvessa-communication/server/services/mail-service";
import { CampaignScheduler } from "korvessa-communication/src/campaign-scheduler";
import { Letters } from "korvessa-communication/server/sending/letters";
import { describeSubject } from "korvessa-communication/server/sending/subject";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { _console } from "korvessa-utilities/common/console";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const order = schema({
  communityId: Id,
  campaignId: Id,
  campaignRunId: Id,
  /** How often in a row nobody could be reached. */
  attempt: { type: Number, defaultValue: 0 },
});
type Order = DocumentOf<typeof order>;

/** The pauses grow from five seconds on. After these, nearly three hours, a mail that nobody takes is given up. */
const ATTEMPTS = 11;
const FIRST_PAUSE = 5000;

/** In milliseconds. An account that may send so much in a day goes on the next; many mails take several. */
const LONGEST_LIMIT = 3 * 24 * 60 * 60_000;

const campaigns = () => getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS);
const runs = () => getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUNS);

/** A campaign that was paused, or had to be given up, goes on where it stopped until its next time has come. */
const findUnfinished = (campaign: Campaign): CampaignRun | undefined =>
  CampaignScheduler.isDue(campaign) ? undefined : campaign.findOpenRun();

/** Templates stay what they are, whatever is sent from them. */
function note({ _id, communityId, status }: Campaign, fields: Fields, among: Fields = {}): void {
  if (status === CAMPAIGN_STATUS.TEMPLATE) return;
  campaigns().update({ _id, communityId, ...among }, { $set: fields });
}

/** Answers the run that this job is to carry out; nothing when somebody has paused it. */
function begin(campaign: Campaign, campaignRunId: string): CampaignRun | undefined {
  const { _id: campaignId, communityId } = campaign;
  const now = new Date();
  const begun = runs().findOne({ _id: campaignRunId, communityId });
  if (begun) return begun.completedAt || campaign.status === CAMPAIGN_STATUS.PAUSED ? undefined : begun;
  const status = CAMPAIGN_STATUS.SENDING;
  const left = findUnfinished(campaign);
  if (left) {
    runs().update({ _id: left._id, communityId }, { $set: { resumedAt: now } });
    note(campaign, { status });
    return left;
  }
  runs().insert({ _id: campaignRunId, campaignId, communityId, ranAt: now });
  note(campaign, { status, lastRanAt: now, lastRunId: campaignRunId });
  return runs().findOne(campaignRunId);
}

/** Those with a schedule wait for their next time. Personal links have done their work. */
function finish(campaign: Campaign, run: CampaignRun, readers: number): void {
  if (readers > 0) run.setComplete();
  else run.setCompleteWithoutAudience();
  const { _id, communityId, schedule, status } = campaign;
  if (status === CAMPAIGN_STATUS.TEMPLATE) return;
  const among = { _id, communityId, status: CAMPAIGN_STATUS.SENDING };
  const $unset = { failure: "", ...(!schedule && { userData: "" }) };
  const $set = schedule
    ? { status: CAMPAIGN_STATUS.QUEUED }
    : { status: CAMPAIGN_STATUS.COMPLETED, completedAt: new Date() };
  campaigns().update(among, { $set, $unset });
}

const describe = (error: unknown): string => (error instanceof Error ? error.message : String(error));

/** The run stays open: who has the campaign sent again reaches those who are left. */
function giveUp(campaign: Campaign, error: unknown): void {
  const failure = describe(error);
  const { schedule } = campaign;
  const next = schedule && CampaignScheduler.getNextDateFromSchedule(schedule, moment());
  const status = next ? CAMPAIGN_STATUS.QUEUED : CAMPAIGN_STATUS.FAILED;
  note(campaign, { status, failure }, { status: CAMPAIGN_STATUS.SENDING });
}

/** Says of a campaign that waits why it does, as long as that is so. One with a time counts as given up by it. */
function noteTrouble({ _id, communityId, schedule, failure }: Campaign, trouble: unknown): void {
  if (schedule || (trouble === undefined && !failure)) return;
  const change =
    trouble === undefined ? { $unset: { failure: "" } } : { $set: { failure: describe(trouble) } };
  campaigns().update({ _id, communityId, status: CAMPAIGN_STATUS.SENDING }, change);
}

/** Whether the account has sent enough for a day, and not for so long that something else must be wrong. */
const isLimited = ({ ranAt, resumedAt = ranAt }: CampaignRun, trouble: unknown): boolean =>
  isUsedUp(trouble) && Date.now() - Number(resumedAt) < LONGEST_LIMIT;

/** Ends this job and has another one go on, so that a long campaign does not keep the others waiting. */
function continueLater(job: Job, data: Order, delay: number): void {
  const follow = (): void => {
    if (job.done()) job.jobs.create(job.type, data, { priority: "high", retry: 2, delay });
  };
  atomic(follow, { mayRepeat: true });
}

/** Somebody has paused it, or taken it away. */
const isStopped = ({ _id, communityId }: Campaign): boolean =>
  campaigns()
    .find({ _id, communityId, status: { $ne: CAMPAIGN_STATUS.PAUSED } })
    .count() === 0;

async function send(
  job: Job,
  campaign: Campaign,
  run: CampaignRun,
  attempt: number,
): Promise<Progress | undefined> {
  const { communityId } = campaign;
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  const subject = community && describeSubject(campaign, community);
  if (!subject) {
    takeBack(campaign._id);
    finish(campaign, run, 0);
    return undefined;
  }
  if (!run.startedAt) run.setStarted(await addressAudience(campaign, run));
  const progress = await deliver({
    run,
    letters: new Letters(campaign, community, subject),
    signal: job.signal,
    isLastAttempt: attempt >= ATTEMPTS,
    isPaused: () => isStopped(campaign),
  });
  // Somebody may have removed it meanwhile, or left the event.
  if (!describeSubject(campaign, community)) takeBack(campaign._id);
  if (progress.isFinished) finish(campaign, run, run.total);
  return progress;
}

/** Sends a campaign to all its readers. After a stop, whenever it was, it goes on with those who have nothing yet. */
async function executeCampaign(job: Job): Promise<void> {
  const data = order.parse(job.data);
  const { communityId, campaignId, campaignRunId, attempt } = data;
  const campaign = campaigns().findOne({ _id: campaignId, communityId });
  const run = campaign && atomic(() => begin(campaign, campaignRunId), { mayRepeat: true });
  if (!run) return;
  try {
    const progress = await send(job, campaign, run, attempt);
    if (!progress || progress.isFinished) return;
    const { trouble, isAnybodyReached } = progress;
    if (trouble !== undefined) _console.error(`No mail of the campaign ${campaignId} gets out:`, trouble);
    const isDelayed = trouble !== undefined || progress.isAnybodyLeftForLater;
    if (isDelayed || progress.isPaused) runs().updateCampaignRunStats([run._id]);
    if (progress.isPaused) return;
    // A limit counts as no failure beyond the last but one: then it is tried every 43 minutes.
    const failures = isLimited(run, trouble) ? Math.min(attempt, ATTEMPTS - 2) : attempt;
    if (trouble !== undefined && failures >= ATTEMPTS) {
      giveUp(campaign, trouble);
      return;
    }
    noteTrouble(campaign, trouble);
    const tried = isDelayed && !isAnybodyReached ? failures + 1 : 0;
    const next = { ...data, campaignRunId: run._id, attempt: tried };
    continueLater(job, next, isDelayed ? FIRST_PAUSE * 2 ** Math.max(0, tried - 1) : 0);
  } catch (error) {
    const { retry, retried } = job.document;
    if (!job.signal.aborted && !nextRetry(retry, retried)) giveUp(campaign, error);
    throw error;
  }
}

handleJobs(JOB_TYPES.EXECUTE_CAMPAIGN, executeCampaign);
