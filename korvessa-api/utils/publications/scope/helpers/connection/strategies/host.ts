/*
 * Finds the community, account and site that belong to the host of a connection. findScopeByHost
 * takes the host, asks for the community by admin host or by app host depending on isAdmin, and
 * then looks up the site within that community. In development, when no community answers,
 * settings can name another host to try, and a warning is logged if that one leads nowhere either.
 * The strategies return the host together with the community, because the site is sought under the
 * host they settle on.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { setting, settings } from "korvessa-platform/settings";
import { _console } from "korvessa-utilities/common/console";
import { logDomainStrategy } from "korvessa-utilities/common/logs/domain-strategy";
import type { Scope } from "korvessa-utilities/common/scoped";
import { eventAppSiteBehindHost, type HostAndCommunity } from "korvessa-utilities/common/ssr";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { getHostFromConnection, type HostedConnection } from "korvessa-utilities/lib/ddp/connection-helpers";
import { requireOrThrowNotFoundError } from "./helpers";

const communities = () => getCollection(COLLECTIONS_NAMES.COMMUNITIES);

/** A host that a developer's settings put in the place of the real one. */
function developmentHost(
  name: "fixedAdminHost" | "realEventAppHost" | "fixedEventAppHost",
): string | undefined {
  // Outside development this is undefined, which switches off both fallbacks below.
  const host = isDevelopment() ? setting(`domainStrategy.${name}`, settings.public) : undefined;
  return typeof host === "string" && host !== "" ? host : undefined;
}

const warnOfHost = (name: string, host: string): void =>
  _console.error(
    `Looks like you are trying to force a community in development - check if the slug of this community matches with your '${name}' domain on settings.json, current value is '${host}'`,
  );

/** In development one host can stand for that of an event. */
export function fallbackEventAppSite(
  host: string,
  community?: HostAndCommunity["community"],
): HostAndCommunity {
  const strategy = setting("domainStrategy", settings.public);
  if (isDevelopment() && strategy) logDomainStrategy("host.fallbackEventAppSite", strategy);
  logDomainStrategy("host.fallbackEventAppSite", { host, communityId: community?._id });
  const real = developmentHost("realEventAppHost");
  // The fallback is tried only when no community was found and the host contains the configured
  // real one. With "local.example" as the real host, "fair.local.example" goes on and
  // "other.example" comes back unchanged.
  if (community || !real || !host.includes(real)) return { host, community };
  const fixed = developmentHost("fixedEventAppHost");
  // Without a fixed host the real one itself is looked up, in the form "//local.example".
  const newHost = `//${fixed ?? real}`;
  logDomainStrategy(`host.fallbackEventAppSite - newHost=${newHost}`);
  const found = communities().findOneByHost(newHost);
  if (found) {
    logDomainStrategy("host.fallbackEventAppSite", { communityId: found._id });
    return { host: newHost, community: found };
  }
  if (fixed) warnOfHost("fixedEventAppHost", fixed);
  return { host, community };
}

if (KORVESSA_SIDE === "server") eventAppSiteBehindHost.provide(fallbackEventAppSite);

function findByAdminHost(host: string): HostAndCommunity {
  const community = communities().findOneByAdminHost(host);
  const fixed = community ? undefined : developmentHost("fixedAdminHost");
  if (!fixed) return { host, community };
  // Unlike the app fallback, this keeps the original host in its answer, so the site is later
  // sought under the host the client used.
  const forced = communities().findOneByAdminHost(`//${fixed}`);
  if (!forced) warnOfHost("fixedAdminHost", fixed);
  return { host, community: forced };
}

/** The scope of the host through which a client has come; an empty one when no community answers to it. */
export default function findScopeByHost(
  connection: HostedConnection | null | undefined,
  { mandatoryScope = false }: Readonly<{ mandatoryScope?: boolean }> = {},
): Scope {
  const given = getHostFromConnection(connection ?? undefined);
  if (!given) return {};
  const { host, community } = isAdmin
    ? findByAdminHost(given)
    : fallbackEventAppSite(given, communities().findOneByHost(given, { accountId: 1 }));
  const message = `No community could be found by -${isAdmin ? "admin" : "app"} host`;
  if (mandatoryScope) requireOrThrowNotFoundError(community, message, { host });
  const communityId = community?._id;
  if (!communityId) {
    logDomainStrategy(message);
    return {};
  }
  // Passing communityId keeps the lookup within this community. Without a matching site the scope
  // still stands, with siteId undefined.
  const site = getCollection(COLLECTIONS_NAMES.SITES).findOneByHost(host, communityId, { _id: 1 });
  return { communityId, accountId: community?.accountId, siteId: site?._id };
}
