import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { textsOf, type Viewer } from "./viewer";

const { COMMUNICATION_CAMPAIGN_RUN_LOGS, COMMUNICATION_CAMPAIGN_RUNS } = COLLECTIONS_NAMES;

/** What tells of somebody's own copies of campaigns. */
export const ownCopies = ({ communityId, profileId }: Viewer) =>
  communityId && profileId ? { communityId, profileId } : undefined;

/** The sendings of which they have received a copy. */
export function receivedRuns(viewer: Viewer): string[] {
  const own = ownCopies(viewer);
  return own ? textsOf(COMMUNICATION_CAMPAIGN_RUN_LOGS, own, "campaignRunId") : [];
}

/** The campaigns that have reached them. */
export const receivedCampaigns = (viewer: Viewer): string[] =>
  textsOf(COMMUNICATION_CAMPAIGN_RUNS, { _id: { $in: receivedRuns(viewer) } }, "campaignId");
