/*
 * Renders its children unchanged and, in an effect after rendering, passes the current person's
 * and community's details to the support widget. Until a community is there it sends nothing.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { zendeskWidgetSetPrefillData } from "korvessa-ui/actions/zendesk-widget";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { getCommunityUrl } from "korvessa-utilities/common/url/admin-url";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { useEffect } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

/** Tells the support widget who asks and where, so that nobody has to type it. */
export function ZendeskProvider({ children }: PropsWithChildren) {
  const community = useCommunity();
  const { profile } = useCurrentUser();
  useEffect(() => {
    if (!community) return;
    // The effect depends on community and profile alone, so a new happinessOwner reaches the
    // widget only when one of those two changes.
    const account = nonreactive(() =>
      getCollection(COLLECTIONS_NAMES.ACCOUNTS).findOne(community.accountId, {
        fields: { happinessOwner: 1 },
      }),
    );
    const email =
      profile && "primaryEmail" in profile ? nonreactive(() => profile.primaryEmail()) : undefined;
    // This holds the address itself, not a boolean. Without one the name is left empty too and
    // authUrl is not sent, even if the profile has a full name.
    const hasEmail = profile && "getFullName" in profile && email;
    zendeskWidgetSetPrefillData({
      name: hasEmail ? profile.getFullName() : "",
      email: email ?? "",
      customFields: {
        siteName: community.name,
        domain: community.domain,
        ...(account?.happinessOwner && { happiness: account.happinessOwner }),
        ...(hasEmail && { authUrl: `${getCommunityUrl(community)}/people/${profile.personId}/security` }),
      },
    });
  }, [community, profile]);
  return children;
}
