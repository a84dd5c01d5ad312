/*
 * Runs the browser checks when asked to and keeps their results in state, handing them to the
 * caller's callback as well.
 */
import type { SystemCheck } from "korvessa-utilities/system-check/system-check";
import { checkSystemRequirements, RESULT_TYPES } from "korvessa-utilities/system-check/system-check";
import { useEffect, useEffectEvent, useState } from "korvessa-vendor/react";

export { RESULT_TYPES as SYSTEM_CHECK_RESULT_TYPES };

type Checked = Readonly<{ checks: readonly SystemCheck[] }>;

/** Tries, as soon as it is to run, whether the member's browser can do what the event needs. */
export function useSystemCheck(run = false, onDone?: (checked: Checked) => void) {
  const [checks, setChecks] = useState<readonly SystemCheck[]>([]);
  const [isLoading, setIsLoading] = useState(false);
  // As an effect event it calls the latest onDone, while a new callback at each render does not
  // start the checks again.
  const end = useEffectEvent((found: readonly SystemCheck[]) => {
    setChecks(found);
    setIsLoading(false);
    onDone?.({ checks: found });
  });
  const begin = useEffectEvent(() => setIsLoading(true));
  useEffect(() => {
    if (!run) return undefined;
    // Cleared on cleanup, so results that arrive after unmounting or after run has changed are
    // dropped.
    let isWanted = true;
    begin();
    void checkSystemRequirements().then((found) => isWanted && end(found));
    return () => {
      isWanted = false;
    };
  }, [run]);
  // Also false while there are no results yet, so it means success only once checks is filled.
  const checksFailed = checks.some(({ result }) => result !== RESULT_TYPES.SUCCESS);
  return { checks, checksFailed, isLoading };
}
