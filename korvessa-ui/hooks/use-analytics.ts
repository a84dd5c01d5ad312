import { memberOf } from "korvessa-utilities/common/operation";
import { LINK_TRACKING_CLASSNAME } from "korvessa-utilities/constants/index";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { call } from "korvessa-utilities/lib/ddp/call";
import { createContext, useContext, useEffect } from "korvessa-vendor/react";

/** Records what a member does: the type of a system event, and its values. */
export type Track = (type: string, values: Readonly<Record<string, unknown>>) => void;

/** Without an answer there is nothing that the member would want to know. */
const track: Track = (type, values) =>
  call("statistics/statistics#persistEvent", { type, ...values }, () => {});

export const AnalyticsContext = createContext<Readonly<{ track: Track }>>({ track });

export const useAnalytics = (): Readonly<{ track: Track }> => useContext(AnalyticsContext);

const LINK_CLICK = "LINK_CLICK";

/** Reports clicks on the links of those parts of a page that are marked for it. */
export function useLinkClickStatistics(): void {
  const analytics = useAnalytics();
  useEffect(() => {
    if (isCordova()) return undefined;
    const report = ({ target }: MouseEvent): void => {
      const link = target instanceof Element ? target.closest("a") : null;
      if (!link?.closest(`.${LINK_TRACKING_CLASSNAME}`)) return;
      const name = memberOf(link, "innerText") ?? link.textContent;
      analytics.track(LINK_CLICK, { link_url: link.href, link_name: name });
    };
    window.addEventListener("click", report);
    window.addEventListener("auxclick", report);
    return () => {
      window.removeEventListener("click", report);
      window.removeEventListener("auxclick", report);
    };
  }, [analytics]);
}
