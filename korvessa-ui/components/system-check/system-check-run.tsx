/*
 * Runs the browser check once it is mounted and draws nothing itself. When the checks are done, a
 * fault leads to a warning only if no earlier run is stored under `systemCheck`. The time of the
 * run is then stored, whatever the result.
 */
import { randomId } from "korvessa-platform/random";
import { close, showFlashNotification } from "korvessa-ui/actions/flashes";
import { useLocalStorage } from "korvessa-ui/hooks/use-local-storage";
import { SYSTEM_CHECK_RESULT_TYPES, useSystemCheck } from "korvessa-ui/hooks/use-system-check";
import type { AppDispatch } from "korvessa-ui/store-state";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { useDispatch } from "korvessa-vendor/react-redux";

const warn = (dispatch: AppDispatch): void => {
  // Made before the notice, so that its button can close the very notice it belongs to.
  const id = randomId();
  const review = {
    text: "Review",
    onClick: ({ appRouter }: Readonly<{ appRouter: typeof globalThis.appRouter }>) => {
      appRouter?.push("/system-check?run");
      dispatch(close(id));
    },
  };
  dispatch(
    showFlashNotification({
      id,
      duration: 0,
      type: FLASH_WARNING,
      message: "System Check Warning",
      description:
        "We have detected some issues with your client configuration. Please review and the fix the issues to enjoy the full event experience.",
      actions: [review],
    }),
  );
};

/** Tries the browser once. Only the first time on a device a fault is said. */
export default function SystemCheckRun() {
  const dispatch = useDispatch<AppDispatch>();
  const [lastRun, setLastRun] = useLocalStorage<string | null>("systemCheck", null);
  useSystemCheck(true, ({ checks }) => {
    const hasFailed = checks.some(({ result }) => result !== SYSTEM_CHECK_RESULT_TYPES.SUCCESS);
    // On a first run `lastRun` is null and a fault is told; afterwards it holds a time and the
    // same fault stays silent. Inside Cordova nothing is told, yet the run still counts.
    if (hasFailed && lastRun === null && !isCordova()) warn(dispatch);
    setLastRun(new Date().toJSON());
  });
  return null;
}
