/*
 * Lets methods run only where the offline feature is enabled; elsewhere they are skipped.
 */
import { enableByFeature } from "korvessa-api/api/offline/methods/bulk-fetchers/mixins/enable-by-feature";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";

export const enableByOfflineFeature = enableByFeature(COMMUNITY_FEATURES.OFFLINE);
