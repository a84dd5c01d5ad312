import { hostNameOf } from "korvessa-utilities/lib/host-name";
import { SITES } from "korvessa-utilities/constants/sites";
import type { ValueOf } from "korvessa-utilities/constants/table";

export type SiteKind = ValueOf<typeof SITES>["type"];

/**
 * The host of a community's site. Its website has a name of its own below the platform's host; a customer's domain
 * leads to one site only.
 */
export function hostOf(domain: string, siteKind: SiteKind, platformHost: unknown): string {
  const base = typeof platformHost === "string" ? hostNameOf(platformHost) : undefined;
  const isOwnDomain = base !== undefined && !domain.endsWith(`.${base}`);
  if (siteKind !== SITES.WEBSITE.type || isOwnDomain) return domain;
  const [label = "", ...rest] = domain.split(".");
  return [`${label}${SITES.WEBSITE.subdomainSuffix}`, ...rest].join(".");
}

/** ":3000", or nothing, in a setting that may hold a scheme. */
export const portOf = (host: unknown): string =>
  typeof host === "string" ? (/:\d+(?=\/|$)/.exec(host)?.[0] ?? "") : "";
