import { browserHistory } from "korvessa-ui/router/history";
import { memberOf } from "korvessa-utilities/common/operation";
import { useEffect, useEffectEvent } from "korvessa-vendor/react";

export const UNSAVED_QUESTION = "You have changes that are not saved. Do you want to leave without them?";

/** Which of the window's pages is shown; those that the application has not opened have no number. */
const placeNow = (): unknown => memberOf(window.history.state, "idx");

/** Asks before somebody leaves the page, or closes it, while something on it is not saved. */
export function useUnsavedWarning(isUnsaved: boolean, mayLeave: () => boolean): void {
  const mayLeaveNow = useEffectEvent(mayLeave);
  useEffect(() => {
    if (!isUnsaved) return undefined;
    let isOver = false;
    let place: unknown;
    let release = (): void => {};
    const hold = (): void => {
      place = placeNow();
      release = browserHistory.block((leaving) => {
        // Lists and tabs keep their state in the address, and the form stays.
        const isSamePage = leaving.location.pathname === browserHistory.location.pathname;
        if (!isOver && !isSamePage && !mayLeaveNow() && !window.confirm(UNSAVED_QUESTION)) return;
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
      // A way back is undone first and asked about then. Who saves and goes back at once is still to get there.
      const isAboutToAsk = placeNow() !== undefined && placeNow() !== place;
      if (!isAboutToAsk) release();
    };
  }, [isUnsaved]);
}
