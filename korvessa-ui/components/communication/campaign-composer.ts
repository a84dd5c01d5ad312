/*
 * Builds the composer that gives a component the campaign it shows. Two sources are handed to
 * withDataByContext: one adds a fixed sample log and needs nothing from outside, the other joins
 * the current account's data with the run log found by person and id.
 */
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";
import { campaignRunLogsByCurrentPersonAndIdData } from "korvessa-ui/containers/helpers/communication/campaign-run-logs/by-current-person-and-id-data";
import { forCurrentAccountData } from "korvessa-ui/containers/helpers/people";
import type { CommunityProps, RouteProps } from "korvessa-ui/containers/helpers/container";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import type { Moment } from "korvessa-utilities/common/dates";
import type { getCampaignContent } from "korvessa-utilities/constants/communication/modality";
import { SAMPLE_CAMPAIGN_RUN_LOG } from "korvessa-utilities/constants/preview-samples";

type Log = Parameters<typeof getCampaignContent>[0]["campaignRunLog"] &
  Readonly<{ _id?: string; completedAtInTimeZone?: Moment | undefined }>;

/**
 * The sample brings the log alone, so a component has to manage without a run or a campaign.
 */
export type SentCampaign = Readonly<{
  campaignRunLog?: Log | undefined;
  campaignRun?: Readonly<{ ranAtInTimeZone?: Moment | undefined }> | undefined;
  campaign?: Readonly<{ modalities?: readonly string[] | undefined }> | undefined;
}>;

const preview = adds("withSampleCampaign", (): SentCampaign => ({ campaignRunLog: SAMPLE_CAMPAIGN_RUN_LOG }));

/**
 * What the composed component needs from outside for the real log.
 */
type Needed = CommunityProps & RouteProps & Readonly<{ accountId?: string; campaignRunLogId?: unknown }>;

/**
 * Callers see this signature, with the props that go out and come in. The one below it is looser
 * and serves the body alone.
 */
function sent(): Composer<SentCampaign, Needed>;
function sent(): Composer<object> {
  return compose(forCurrentAccountData(), campaignRunLogsByCurrentPersonAndIdData());
}

/** Brings a message that the event has sent to the reader; a made up one to the preview of its page. */
export const campaignComposer = withDataByContext(preview, sent());
