import { getCollection } from "korvessa-platform/collection/registry";
import { settings } from "korvessa-platform/settings";
import { addOpenNativeApp } from "korvessa-utilities/common/add-open-native-app";
import { callOperation, textOf } from "korvessa-utilities/common/operation";
import {
  AUTH_TOKEN_QUERY_PARAM_NAME,
  RESET_PASSWORD_TOKEN_QUERY_PARAM_NAME,
} from "korvessa-utilities/constants/auth";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import systemPages from "korvessa-utilities/constants/system-pages";

type Query = Readonly<Record<string, string>>;
type Destination = Readonly<{ pathname?: string; _query?: Query }>;
type Target = Readonly<{ isAdminHost?: boolean }>;

const DEFAULT_RECOVER_PATH = "/recover-password";

function format(host: string, pathname: string, query: Query, { isAdminHost = false }: Target): string {
  const scheme = settings.public["forceSSL"] ? "https" : "http";
  // The path may bring a query of its own: "/inbox?tab=1" gives "/inbox" and "tab=1".
  const [path = "", ownQuery = ""] = pathname.split("?");
  // A host may come with a scheme or closing slashes. Both go, so that the setting alone decides
  // the scheme.
  const bareHost = host.replace(/https?:\/\//gi, "").replace(/\/+$/, "");
  const url = new URL(`${scheme}://${bareHost}${path && !path.startsWith("/") ? "/" : ""}${path}`);
  // The path's own values come first. The pairs are joined as a list, so a name on both sides
  // appears twice. Encoding happens here: the token "a/b" becomes "a%2Fb".
  url.search = new URLSearchParams([...new URLSearchParams(ownQuery), ...Object.entries(query)]).toString();
  return isAdminHost ? url.href : addOpenNativeApp(url.href);
}

/** A link into the application. With a login token it signs in whoever opens it. */
export const formatAuthorizedUrl = (
  host: string,
  { token }: Readonly<{ token?: string | null | undefined }> = {},
  { pathname = "", _query = {} }: Destination = {},
  target: Target = {},
): string =>
  format(host, pathname, { ..._query, ...(token && { [AUTH_TOKEN_QUERY_PARAM_NAME]: token }) }, target);

export default formatAuthorizedUrl;

type AuthenticatedUrl = Target &
  Readonly<{ userId: string; dest?: string } & ({ community: unknown } | { communityId: string })>;

/** A link to a page of a community that signs this user in. */
export function createAuthenticatedUrl({
  userId,
  isAdminHost = false,
  dest = "/",
  ...where
}: AuthenticatedUrl): string {
  // A community at hand saves the lookup by its id.
  const community =
    "community" in where && where.community
      ? where.community
      : getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(
          "communityId" in where ? where.communityId : null,
        );
  const host = callOperation(community, isAdminHost ? "adminHost" : "appHost");
  const login = getCollection(COLLECTIONS_NAMES.USERS).createLoginToken(userId);
  return formatAuthorizedUrl(String(host), { token: login.token }, { pathname: dest }, { isAdminHost });
}

/** A link to the page on which somebody chooses another password. Its token does that and signs nobody in. */
export function createPasswordResetUrl(
  appHost: string,
  { token, communityId }: Readonly<{ token: string; communityId: string }>,
): string {
  const [page] = getCollection(COLLECTIONS_NAMES.PAGES)
    .find({ communityId, systemPageType: systemPages.TYPES.RECOVER_PASSWORD }, { fields: { _id: 1 } })
    .documents();
  const [route] = page
    ? getCollection(COLLECTIONS_NAMES.PAGE_ROUTES).find({ pageId: page._id, communityId }).documents()
    : [];
  // No page, no route and an empty route all end in the default path.
  const pathname = textOf(route, "route") || DEFAULT_RECOVER_PATH;
  return format(appHost, pathname, { [RESET_PASSWORD_TOKEN_QUERY_PARAM_NAME]: token }, {});
}
