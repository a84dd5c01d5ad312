/*
 * Builds the addresses where administrators edit a page and its content. The community gives the
 * host, and the configuration of the page's system type gives the route, whose parameters are
 * filled in one after the other. Both are joined into full addresses, and the one for the content
 * is present only if the page has such a route.
 */
import { settings } from "korvessa-platform/settings";
import { interpolateRoute } from "korvessa-utilities/common/routes";
import {
  CONFIGS,
  type RouteParameters,
  type SystemPageType,
} from "korvessa-utilities/constants/system-pages";

type AdministeredCommunity = Readonly<{ adminHost(): string }>;
type LinkedPage = Readonly<{ _id?: string; systemPageType?: SystemPageType | null | undefined }>;

/**
 * Ends without a slash, because the paths appended to it bring their own.
 */
export const getCommunityUrl = (community: AdministeredCommunity): string =>
  `${settings.public["forceSSL"] ? "https" : "http"}://${community.adminHost()}`;

/** Where administrators edit what a system page shows; nothing for pages without such a place. */
export function getCurrentAdminUrl(
  page: LinkedPage | null | undefined,
  routeParams: RouteParameters = {},
): string | undefined {
  const route = page?.systemPageType ? CONFIGS[page.systemPageType]?.adminRoute : undefined;
  if (!route) return undefined;
  // Each parameter is filled into the result of the one before. Null and undefined are passed
  // over, while 0 and the empty text are filled in.
  return Object.entries(routeParams).reduce(
    (filled, [name, value]) => (value == null ? filled : interpolateRoute(filled, value, name)),
    route,
  );
}

export function getAdminUrls({
  community,
  routeParams,
  page,
}: {
  community: AdministeredCommunity;
  routeParams?: RouteParameters;
  page?: LinkedPage | null;
}): { communityUrl: string; editTemplateUrl: string; editContentUrl?: string } {
  const communityUrl = getCommunityUrl(community);
  const adminRoute = getCurrentAdminUrl(page, routeParams);
  // Without a route the content address is absent as a key, not undefined. Without a page the
  // template address ends in "/content/pages/".
  return {
    communityUrl,
    editTemplateUrl: `${communityUrl}/content/pages/${page?._id ?? ""}`,
    ...(adminRoute ? { editContentUrl: `${communityUrl}${adminRoute}` } : {}),
  };
}
