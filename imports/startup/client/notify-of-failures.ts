import store from "imports/ui/store";
import { showFlashNotification } from "korvessa-ui/actions/flashes";
import { FLASH_ALERT } from "korvessa-utilities/constants/flashes";
import { tellFailedSubscriptionsBy } from "korvessa-utilities/lib/ddp/subscription-thrower";

/** Where the server fails to answer a part of the page goes on loading for ever. One notice stands for all of them. */
export const notifyOfFailures = (): void =>
  tellFailedSubscriptionsBy(() =>
    store.dispatch(
      showFlashNotification({
        id: "failed-subscriptions",
        type: FLASH_ALERT,
        message: "A part of this page could not be loaded",
        duration: 0,
        actions: [{ text: "Load the page again", onClick: () => window.location.reload() }],
      }),
    ),
  );
