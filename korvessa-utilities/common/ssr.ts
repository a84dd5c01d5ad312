import type { IncomingHttpHeaders } from "node:http";
import { type Collections, getCollection } from "korvessa-platform/collection/registry";
import { environmentVariable, isClient } from "korvessa-platform/environment";
import { settings } from "korvessa-platform/settings";
import type { PageSink } from "korvessa-platform/web/page";
import { _console } from "korvessa-utilities/common/console";
import { memberOf } from "korvessa-utilities/common/operation";
import { Provided } from "korvessa-utilities/common/provided";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_SECURITY_FIELDS } from "korvessa-utilities/constants/community-fields";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import { COMMUNITY_FIELDS_PWA } from "korvessa-utilities/constants/pwa";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";

type FoundByHost<Name extends "communities" | "sites"> = NonNullable<
  ReturnType<Collections[Name]["findOneByHost"]>
>;

export type PageContext = Readonly<{
  community: FoundByHost<"communities">;
  /** Scheme and host of the request. */
  baseUrl: string;
  fullUrl: string;
  site: FoundByHost<"sites"> | undefined;
  siteId: string | undefined;
  enabledFeatures: readonly string[];
}>;

export type HostAndCommunity = Readonly<{ host: string; community?: FoundByHost<"communities"> | undefined }>;

/** In development, finds the community for which this machine stands in; the host strategy hands it in. */
export const eventAppSiteBehindHost = new Provided<(host: string) => HostAndCommunity>(
  "the event-app site behind a host",
);

/** Where a host that no community has is sent. */
export const NOT_FOUND_PATH = "/404.html";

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
  ].map((field) => [field, true]),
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

/** Where a community that is switched off sends the people of this process instead. */
function rerouteOf({
  disabledAt,
  rerouteUrl,
  rerouteAdminUrl,
}: PageContext["community"]): string | undefined {
  const address = disabledAt ? (isAdmin ? rerouteAdminUrl : rerouteUrl) : undefined;
  if (!address) return undefined;
  // A host without a scheme would be read as a path of this one, and lead here again.
  return /^([a-z][a-z\d+.-]*:)?\//i.test(address) ? address : `//${address}`;
}

/**
 * For which community a page is made; nothing when the request is not for one. A host that no community has is
 * sent to the page that says so, and that of a community which has moved to its new address.
 */
export function getContext(sink: PageSink, allowEventAppFallback = false): PageContext | undefined {
  const { headers, path, userAgent, browser } = sink.request;
  if (isUnwantedRobot(browser.name) || path.includes("cordova/")) return undefined;
  let baseUrl = getBaseUrlFromHeaders(headers);
  if (baseUrl === environmentVariable("ROOT_URL")) return undefined;

  let community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOneByHost(baseUrl, COMMUNITY_FIELDS, true);
  if (!community && allowEventAppFallback) {
    const behind = eventAppSiteBehindHost.get()(baseUrl);
    if (behind.community) ({ community, host: baseUrl } = behind);
  }

  // The query of a link in a mail signs its reader in: it is for nobody who reads the log.
  const details = {
    path,
    fullUrl: `${baseUrl}${path}`,
    "x-forwarded-for": headers["x-forwarded-for"],
    "user-agent": userAgent,
    referer: headers.referer?.replace(/\?.*$/s, ""),
  };
  if (userAgent.includes("prerender")) _console.log("prerender hit", details);
  if (!community) {
    if (!isDevelopment())
      _console.warn(`ssr: community not found, baseUrl is '${baseUrl}' ${JSON.stringify(details)}`);
    sink.redirect(NOT_FOUND_PATH);
    return undefined;
  }
  const elsewhere = rerouteOf(community);
  if (elsewhere) {
    sink.redirect(elsewhere);
    return undefined;
  }

  const site = getCollection(COLLECTIONS_NAMES.SITES).findOneByHost(baseUrl, community._id);
  return {
    community,
    baseUrl,
    fullUrl: `${baseUrl}${path}`,
    site,
    siteId: site?._id,
    enabledFeatures: community.features ?? [],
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
