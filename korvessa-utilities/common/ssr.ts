import type { IncomingHttpHeaders } from "node:http";
import { getCollection } from "korvessa-platform/collection/registry";
import { environmentVariable, isClient } from "korvessa-platform/environment";
import { settings } from "korvessa-platform/settings";
import type { PageSink } from "korvessa-platform/web/page";
import { _console } from "korvessa-utilities/common/console";
import { callOperation, memberOf, textOf } from "korvessa-utilities/common/operation";
import { Provided } from "korvessa-utilities/common/provided";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_SECURITY_FIELDS } from "korvessa-utilities/constants/community-fields";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import { COMMUNITY_FIELDS_PWA } from "korvessa-utilities/constants/pwa";

export type PageContext = Readonly<{
  community: unknown;
  /** Scheme and host of the request. */
  baseUrl: string;
  fullUrl: string;
  site: unknown;
  siteId: string | undefined;
  enabledFeatures: readonly string[];
}>;

type HostAndCommunity = Readonly<{ host: string; community?: unknown }>;

/** In development, finds the community for which this machine stands in; the host strategy hands it in. */
export const eventAppSiteBehindHost = new Provided<(host: string, community?: unknown) => HostAndCommunity>(
  "the event-app site behind a host",
);

const COMMUNITY_FIELDS = Object.fromEntries(
  [
    ...COMMUNITY_FIELDS_PWA,
    ...COMMUNITY_SECURITY_FIELDS,
    "logoImageId",
    "talkNowRingtoneId",
    "name",
    "accountId",
    "description",
    "keywords",
    "rerouteUrl",
    "rerouteAdminUrl",
    "disabledAt",
    "features",
  ].map((field) => [field, 1]),
);

/** The address under which the request came in, without a scheme when no proxy tells it. */
export function getBaseUrlFromHeaders(headers: IncomingHttpHeaders): string {
  const forwarded = headers["x-forwarded-proto"];
  const [protocol] = (Array.isArray(forwarded) ? forwarded.join() : (forwarded ?? "")).split(",");
  return `${protocol ? `${protocol.trim()}:` : ""}//${headers.host ?? ""}`;
}

const RENDERED_ROBOTS = ["dizodeder", "googlebot"];

const isUnwantedRobot = (browser: string): boolean =>
  browser.toLowerCase().includes("bot") && !RENDERED_ROBOTS.includes(browser.toLowerCase());

const findCommunity = (baseUrl: string): unknown =>
  callOperation(
    getCollection(COLLECTIONS_NAMES.COMMUNITIES),
    "findOneByHost",
    baseUrl,
    COMMUNITY_FIELDS,
    true,
  );

const featuresOf = (community: unknown): string[] => {
  const features = memberOf(community, "features");
  return Array.isArray(features) ? features.filter((feature) => typeof feature === "string") : [];
};

/**
 * For which community a page is made; nothing when the request is not for one. A host that no community has is
 * sent to the page that says so.
 */
export function getContext(sink: PageSink, allowEventAppFallback = false): PageContext | undefined {
  const { headers, path, url, userAgent, browser } = sink.request;
  if (isUnwantedRobot(browser.name) || path.includes("cordova/")) return undefined;
  let baseUrl = getBaseUrlFromHeaders(headers);
  if (baseUrl === environmentVariable("ROOT_URL")) return undefined;

  let community = findCommunity(baseUrl);
  if (!community && allowEventAppFallback) {
    const behind = eventAppSiteBehindHost.get()(baseUrl);
    if (behind.community) ({ community, host: baseUrl } = behind);
  }

  const details = {
    path,
    fullUrl: `${baseUrl}${url}`,
    "x-forwarded-for": headers["x-forwarded-for"],
    "user-agent": userAgent,
    referer: headers.referer,
  };
  if (userAgent.includes("prerender")) _console.log("prerender hit", details);
  if (!community) {
    if (!isDevelopment()) _console.warn(`ssr: community not found, baseUrl is '${baseUrl}'\n`, details);
    sink.redirect("/404.html");
    return undefined;
  }

  const site = getCollection(COLLECTIONS_NAMES.SITES).findOne({ communityId: textOf(community, "_id") });
  return {
    community,
    baseUrl,
    fullUrl: `${baseUrl}${path}`,
    site,
    siteId: textOf(site, "_id"),
    enabledFeatures: featuresOf(community),
  };
}

/** Whether an automated test drives this process or page. */
export const isTestEnvironment = (): boolean =>
  Boolean(
    environmentVariable("isTest") ||
    settings.public["isTest"] ||
    (isClient && memberOf(globalThis, "isTest")),
  );

/** Tells the page that a test drives it. */
export function tryAddTestContext(sink: Pick<PageSink, "appendToHead">): void {
  if (isTestEnvironment()) sink.appendToHead("<script defer>window.isTest = true;</script>");
}
