import { COMMUNITY_FEATURES, type CommunityFeature } from "korvessa-utilities/constants/community-features";

type Community = Readonly<{
  enableTradeShowByOrganization?: boolean | null | undefined;
  isSomeFeatureEnabled(feature: CommunityFeature): boolean;
}>;

type Booth = Readonly<{ enableTalkNowDirectCall?: boolean | null | undefined }>;

/** Whether visitors may call one person of a booth. Where each booth has its own trade show, it says so itself. */
export const takesDirectCalls = (community: Community, booth: Booth | undefined): boolean =>
  community.isSomeFeatureEnabled(COMMUNITY_FEATURES.CALL_NOW) &&
  (!community.enableTradeShowByOrganization || Boolean(booth?.enableTalkNowDirectCall));
