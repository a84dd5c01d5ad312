import { getCollection } from "korvessa-platform/collection/registry";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { CommunityContext } from "korvessa-ui/contexts/community";
import type { Community } from "korvessa-ui/contexts/community";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { getCookieScopeOrNull } from "korvessa-utilities/lib/scope/client-scope";
import { useContext } from "korvessa-vendor/react";

/** The community of the page; outside a page the one that was visited last, if it is there. */
export function useCommunity(): Community | undefined {
  const provided = useContext(CommunityContext)?.community;
  if (provided) return provided;
  const communityId = getCookieScopeOrNull()?.communityId;
  if (!communityId) return undefined;
  return nonreactive(() => getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId));
}
