import type {} from "korvessa-ui/composers/with-app-router/with-app-router";
import { findRoute } from "korvessa-ui/router/routes";
import type { SystemEventType } from "korvessa-schema/models/system-events/system-event";
import { memberOf } from "korvessa-utilities/common/operation";
import {
  AUTH_TOKEN_QUERY_PARAM_NAME,
  JWT_QUERY_PARAM_NAME,
  RESET_PASSWORD_TOKEN_QUERY_PARAM_NAME,
} from "korvessa-utilities/constants/auth";
import { LINK_TRACKING_CLASSNAME } from "korvessa-utilities/constants/index";
import { getParamFromSystemPage } from "korvessa-utilities/constants/system-pages";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { call } from "korvessa-utilities/lib/ddp/call";
import { createContext, useContext, useEffect } from "korvessa-vendor/react";

/** Records what a member does: the type of a system event, and its values. */
export type Track = (type: keyof typeof SystemEventType, values: Readonly<Record<string, unknown>>) => void;

/** Whoever has one of these is signed in with it. */
const SECRETS = [
  AUTH_TOKEN_QUERY_PARAM_NAME,
  JWT_QUERY_PARAM_NAME,
  RESET_PASSWORD_TOKEN_QUERY_PARAM_NAME,
] as const;

/** The page on which something happens. */
function describePage() {
  const url = new URL(window.location.href);
  for (const name of SECRETS) url.searchParams.delete(name);
  const { branch, params } = findRoute(globalThis.appRouter?.routes ?? [], url.pathname) ?? {};
  const systemPageType = branch?.at(-1)?.systemPageType;
  const parameter = systemPageType && getParamFromSystemPage(systemPageType);
  return {
    page_title: document.title,
    page_url: url.href,
    page_path: url.pathname,
    page_hash: url.hash,
    page_search: url.search,
    page_width: window.innerWidth,
    page_height: window.innerHeight,
    page_referrer: document.referrer,
    page_systemType: systemPageType,
    page_entityId: parameter && params?.[parameter],
    meetingId: params?.["meetingId"],
    organizationId: params?.["organizationId"],
    userAgent: navigator.userAgent,
  };
}

/** Without an answer there is nothing that the member would want to know. */
const track: Track = (type, values) =>
  call("statistics/statistics#persistEvent", { ...describePage(), ...values, type }, () => {}, undefined, {
    isUnnoticed: true,
  });

const AnalyticsContext = createContext<Readonly<{ track: Track }>>({ track });

export const useAnalytics = (): Readonly<{ track: Track }> => useContext(AnalyticsContext);

/** Reports clicks on the links of those parts of a page that are marked for it. */
export function useLinkClickStatistics(): void {
  const analytics = useAnalytics();
  useEffect(() => {
    if (isCordova()) return undefined;
    const report = ({ target }: MouseEvent): void => {
      const link = target instanceof Element ? target.closest("a") : null;
      if (!link?.closest(`.${LINK_TRACKING_CLASSNAME}`)) return;
      const name = memberOf(link, "innerText") ?? link.textContent;
      analytics.track("LINK_CLICK", { link_url: link.href, link_name: name });
    };
    // Before the link does what it does: one within the event leads to another page at once.
    window.addEventListener("click", report, true);
    window.addEventListener("auxclick", report, true);
    return () => {
      window.removeEventListener("click", report, true);
      window.removeEventListener("auxclick", report, true);
    };
  }, [analytics]);
}
