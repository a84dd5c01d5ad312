/*
 * Builds the link to an outside sign-in or sign-out page, with the community's own address as an
 * encoded query parameter to return to.
 */
import { getCommunityUrl } from "korvessa-utilities/common/url/admin-url";
import { CORDOVA_BROWSER_TARGETS } from "korvessa-utilities/lib/cordova/cordova";

const DEFAULT_RETURN_PARAMETER = "return_url";

export type SingleSignOnCommunity = Readonly<{
  signInReturnUrlParameterName?: string | null;
  signOutReturnUrlParameterName?: string | null;
  appHost(): string;
  adminHost(): string;
}>;

/** A link to a community's own sign-in or sign-out page, which sends the person back here afterwards. */
export function getAppLinkProps<Community extends SingleSignOnCommunity>(
  community: Community,
  url: string,
  isLogout = false,
  isAdmin = false,
): { to: string; cordovaTarget: typeof CORDOVA_BROWSER_TARGETS.INTERNAL; community: Community } {
  const host = isAdmin ? getCommunityUrl(community) : community.appHost();
  const returnAddress = isLogout ? `${host}?logout=true` : host;
  // An empty name counts as missing here, so it gives `return_url` as null does.
  const parameter =
    (isLogout ? community.signOutReturnUrlParameterName : community.signInReturnUrlParameterName) ||
    DEFAULT_RETURN_PARAMETER;
  return {
    to: `${url}${url.includes("?") ? "&" : "?"}${parameter}=${encodeURIComponent(returnAddress)}`,
    cordovaTarget: CORDOVA_BROWSER_TARGETS.INTERNAL,
    community,
  };
}
