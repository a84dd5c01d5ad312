import { browserHistory } from "korvessa-ui/router/history";
import { useEffect, useEffectEvent } from "korvessa-vendor/react";

export const UNSAVED_QUESTION = "You have changes that are not saved. Do you want to leave without them?";

/** Asks before somebody leaves the page, or closes it, while something on it is not saved. */
export function useUnsavedWarning(isUnsaved: boolean, mayLeave: () => boolean): void {
  const mayLeaveNow = useEffectEvent(mayLeave);
  useEffect(() => {
    if (!isUnsaved) return undefined;
    let isOver = false;
    let release = (): void => {};
    const hold = (): void => {
      release = browserHistory.block((leaving) => {
        // Lists and tabs keep their state in the address, and the form stays.
        const isSamePage = leaving.location.pathname === browserHistory.location.pathname;
        if (!isSamePage && !mayLeaveNow() && !window.confirm(UNSAVED_QUESTION)) return;
        release();
        const stop = browserHistory.listen(() => {
          stop();
          // The page that was left is gone by now, and must not hold the next one.
          if (!isOver) hold();
        });
        release = stop;
        leaving.retry();
      });
    };
    hold();
    return () => {
      isOver = true;
      release();
    };
  }, [isUnsaved]);
}
