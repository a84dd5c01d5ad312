import store from "imports/ui/store";
import { type Computation, autorun } from "korvessa-platform/reactivity/computation";
import { close, showFlashNotification } from "korvessa-ui/actions/flashes";
import { FLASH_ALERT, FLASH_OFFLINE_ID, FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { HAS_INITIAL_DATA } from "korvessa-utilities/lib/ddp/watchdog-disconnect-helper";
import { isOnline } from "korvessa-utilities/lib/offline/offline";

/** For the page's first loss of its connection only. */
let isShown = false;

const onPhone = { id: FLASH_OFFLINE_ID, mobileOnly: true, duration: 0 };

async function warn(): Promise<void> {
  const { dispatch } = store;
  const { configStore } = globalThis;
  if (configStore && !(await configStore.getItem(HAS_INITIAL_DATA)))
    dispatch(
      showFlashNotification({ ...onPhone, type: FLASH_ALERT, message: "Offline cache is not available yet" }),
    );
  dispatch(
    showFlashNotification({
      ...onPhone,
      // It goes by itself: it would cover what is below it, and the bar at the edge says the same.
      duration: undefined,
      type: FLASH_WARNING,
      message: "Unable to establish connection",
      icon: "fal fa-sync",
    }),
  );
}

/** Tells the user of a phone that the connection is lost, until it is back. */
export const notifyWhenOffline = (): Computation =>
  autorun((computation) => {
    const isNowOnline = isOnline({ callerName: "notifyWhenOffline", reactive: true });
    if (!isNowOnline && !isShown) {
      isShown = true;
      void warn();
    } else if (isNowOnline && isShown) {
      store.dispatch(close(FLASH_OFFLINE_ID));
      computation.stop();
    }
  });
