import { getUrl, TYPES } from "../system-pages";

/** The query parameter that carries the address of a campaign's outside picture or file. */
export const CAMPAIGN_RESOURCE_URL_PARAM = "campaignResourceUrl";

/** The page that shows a campaign as one person received it. */
export const getNavigationUrlForCampaign = ({ campaignRunLogId }: { campaignRunLogId: string }): string =>
  getUrl(TYPES.CAMPAIGN_DETAILS, { campaignRunLogId });
