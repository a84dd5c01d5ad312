/*
 * Defines the statistic of a community's autoplay time, enabled for communities with the autoplay
 * feature. `query` takes the stored usage from the community's document, or 0 where there is no
 * document or no figure, and `computeData` turns those minutes into hours and minutes.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { createStatistic } from "korvessa-utilities/korvessa-statistics/statistic-factory";
import dates from "korvessa-utilities/common/dates";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import {
  STATISTICS_COMPONENT_TYPES,
  STATISTICS_GROUP,
  STATISTICS_SOURCE,
  STATISTICS_TYPES,
} from "korvessa-utilities/constants/statistics";

export const AutoplayTotalStreamed = createStatistic({
  type: STATISTICS_TYPES.AUTOPLAY_TOTAL_STREAMED,
  group: STATISTICS_GROUP.SESSIONS.key,
  title: "Autoplay Scheduled Duration",
  helpText: "Total duration of autoplay videos streamed or scheduled to stream.",
  icon: "far fa-play-circle",
  source: STATISTICS_SOURCE.MONGO_DB,
  componentType: STATISTICS_COMPONENT_TYPES.ABSOLUTE,
  enabled: (community) => community.isSomeFeatureEnabled(COMMUNITY_FEATURES.AUTOPLAY),
  // Only the community's id is used, so a filter's dates do not change the figure.
  query({ communityId }) {
    const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
    return { usage: community?.autoplayUsage ?? 0 };
  },
  computeData(data) {
    const minutes = Number(memberOf(data, "usage"));
    // 90 minutes become "01:30". 0 and NaN are both falsy and give the number 0, not a text.
    return minutes ? dates.duration(minutes, "minutes").format("hh:mm", { trim: false }) : 0;
  },
});
