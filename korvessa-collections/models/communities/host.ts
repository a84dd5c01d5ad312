import isCustomDomain from "korvessa-utilities/lib/is-custom-domain";
import { SITES } from "korvessa-utilities/constants/sites";
import type { ValueOf } from "korvessa-utilities/constants/table";

export type SiteKind = ValueOf<typeof SITES>["type"];

/** The host of a community's site. Its website has a name of its own below the platform's, never on a customer's domain. */
export function hostOf(domain: string, siteKind: SiteKind): string {
  if (siteKind !== SITES.WEBSITE.type || isCustomDomain(domain)) return domain;
  const [label = "", ...rest] = domain.split(".");
  return [`${label}${SITES.WEBSITE.subdomainSuffix}`, ...rest].join(".");
}

/** ":3000", or nothing, in a setting that may hold a scheme. */
export const portOf = (host: unknown): string =>
  typeof host === "string" ? (/:\d+(?=\/|$)/.exec(host)?.[0] ?? "") : "";
