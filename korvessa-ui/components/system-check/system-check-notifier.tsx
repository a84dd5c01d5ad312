import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import type { StoreState } from "korvessa-ui/store-state";
import { Suspense, useEffect, useState } from "korvessa-vendor/react";
import { useSelector } from "korvessa-vendor/react-redux";

const SystemCheckRun = lazyPart(() => import("korvessa-ui/components/system-check/system-check-run"));

const selectPath = ({ routing }: StoreState): string => routing.locationBeforeTransitions?.pathname ?? "";

/**
 * Says when a member's browser cannot do what the event needs. It waits for their first click: some checks count only
 * then, and the page has its first seconds for itself.
 */
export function SystemCheckNotifier() {
  const [isActive, setIsActive] = useState(false);
  const isCheckPage = useSelector(selectPath).endsWith("system-check");
  useEffect(() => {
    const activate = (): void => setIsActive(true);
    window.addEventListener("click", activate, { once: true });
    return () => window.removeEventListener("click", activate);
  }, []);
  if (!isActive || isCheckPage) return null;
  return (
    <Suspense>
      <SystemCheckRun />
    </Suspense>
  );
}
