/*
 * Starts analytics for the community that is opened first and adds no props to the view. Since
 * communityAware comes first in the chain, the effect runs only once a community is there. It then
 * loads the scripts, sets user and dimensions, and sends the configuration last.
 */
import { userId } from "korvessa-platform/accounts/current-user";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { setting, settings } from "korvessa-platform/settings";
import { communityAware } from "korvessa-ui/composers/community-aware";
import type { Community } from "korvessa-ui/contexts/community";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import {
  loadGoogleAnalytics,
  sendConfigToAnalytics,
  setDimensionsToAnalytics,
  setUserToAnalytics,
} from "korvessa-utilities/common/google-analytics";
import { loadGoogleTag } from "korvessa-utilities/common/google-tag";
import { useEffect, useState } from "korvessa-vendor/react";

/**
 * Read once, when the module loads.
 */
const clusterName = setting("clusterName", settings.public);

/** What each numbered dimension means. The last three are set where they are known. */
const CUSTOM_MAP = {
  dimension1: "communityId",
  dimension2: "communityName",
  dimension3: "clusterName",
  dimension6: "resourceId",
  dimension7: "userId",
  dimension8: "scopeId",
};

function start(community: Community): void {
  loadGoogleAnalytics(community);
  loadGoogleTag();
  // Reads the id without subscribing to it, so a later sign-in does not run this again.
  const id = nonreactive(userId);
  // Visitors without a user leave the user unset.
  if (id) setUserToAnalytics(id);
  setDimensionsToAnalytics({
    dimension1: community._id,
    dimension2: community.name,
    dimension3: clusterName,
  });
  // The document's head tells of each page itself.
  sendConfigToAnalytics({ community }, { custom_map: CUSTOM_MAP, send_page_view: false });
}

const withAnalytics = adds(
  "initializeGoogleAnalytics",
  ({ community }: Readonly<{ community: Community }>) => {
    // State keeps its initial value, so moving from community A to B still leaves A here.
    const [first] = useState(community);
    // As first never changes, the effect does not run again on later renders.
    useEffect(() => start(first), [first]);
    return {};
  },
);

/** Begins to measure visits, once for the community that is opened first. */
export const initializeGoogleAnalytics = () =>
  compose(communityAware({ callerName: "InitializeGoogleAnalytics" }), withAnalytics);
