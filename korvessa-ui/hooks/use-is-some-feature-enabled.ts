import { useCommunity } from "korvessa-ui/hooks/use-community";
import type { CommunityFeature } from "korvessa-utilities/constants/community-features";
import { useMemo } from "korvessa-vendor/react";

/** Whether the community has a feature. Without a community there is none. */
export function useIsSomeFeatureEnabled(feature: CommunityFeature): boolean {
  const community = useCommunity();
  return useMemo(() => community?.isSomeFeatureEnabled(feature) ?? false, [community, feature]);
}
