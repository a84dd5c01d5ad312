import { getCollection } from "korvessa-platform/collection/registry";
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { step } from "korvessa-api/utils/methods/step";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type {
  CommunityFeature,
  CommunityFeatureValue,
} from "korvessa-utilities/constants/community-features";
import { createSkipResult, NO_FEATURE_TYPE } from "korvessa-utilities/constants/offline";

/** Lets a method run only in communities that have a feature; elsewhere it says that it has done nothing. */
export const enableByFeature = (feature: CommunityFeature | CommunityFeatureValue): MethodMixin =>
  step(({ communityId }, argument, next) => {
    const community =
      communityId &&
      getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId, { fields: { features: 1 } });
    return next && community && community.isSomeFeatureEnabled(feature)
      ? next(argument)
      : createSkipResult(NO_FEATURE_TYPE);
  });
