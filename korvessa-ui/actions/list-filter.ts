/*
 * Removes or saves a list's filter through server methods and tells the user how it went by a
 * flash. Both functions get dispatch from the caller and log the error itself, while the user sees
 * a general message. Removal reports by flash alone; saving also settles a promise and can call
 * onSaved.
 */
import { unset } from "korvessa-api/api/filters/methods/unset";
import { upsert } from "korvessa-api/api/filters/methods/upsert";
import { show } from "korvessa-ui/actions/flashes";
import type { AppDispatch } from "korvessa-ui/store-state";
import { _console } from "korvessa-utilities/common/console";
import { FLASH_SUCCESS, FLASH_WARNING, UNEXPECTED_ERROR_MESSAGE } from "korvessa-utilities/constants/flashes";

type Widget = Readonly<{ _id?: string | undefined }>;
type Argument = Parameters<typeof upsert.call>[0];
type Saved = Awaited<ReturnType<typeof upsert.callAsync>>;

/** A list, a campaign or the game goes on without its saved filter. */
export function unsetListFilterAction(
  { _id: widgetConfigId }: Widget,
  campaignId: string | undefined,
  isGamePlayerSelector: boolean | undefined,
  dispatch: AppDispatch,
): void {
  unset.call({ widgetConfigId, campaignId, isGamePlayerSelector }, (error) => {
    if (error === undefined) {
      dispatch(show("Your filter was unset", FLASH_SUCCESS));
      return;
    }
    dispatch(show(UNEXPECTED_ERROR_MESSAGE, FLASH_WARNING));
    _console.error(`Error unsetting filter ${widgetConfigId}`, error);
  });
}

/** Answers how the filter of a list, a campaign or the game is saved. The promise fails without a reason. */
export const saveListFilterDispatcher =
  (
    target: Argument["target"],
    { _id: widgetConfigId }: Widget = {},
    campaignId: string | undefined,
    isGamePlayerSelector: boolean | undefined,
    dispatch: AppDispatch,
    onSaved?: (saved: Saved | undefined) => void,
  ) =>
  (filter: Argument): Promise<Saved | undefined> =>
    new Promise((resolve, reject) => {
      const use = { target, widgetConfigId, isGamePlayerSelector, campaignId };
      // The filter is spread last, so a key it shares with the target, widget, campaign or game
      // flag wins.
      upsert.call({ ...use, ...filter }, (error, saved) => {
        if (error !== undefined) {
          // Handlers of the promise run later, so the flash and the log come before the caller
          // learns of the failure.
          reject();
          dispatch(show(UNEXPECTED_ERROR_MESSAGE, FLASH_WARNING));
          _console.error(`Error updating filter ${widgetConfigId} to ${target}`, error);
          return;
        }
        resolve(saved);
        // Runs before whoever awaits the promise goes on, for the same reason.
        onSaved?.(saved);
        // A filter that came with an _id is a change to an existing one, and is saved without a
        // flash.
        if (!filter._id) dispatch(show("Your filter was created", FLASH_SUCCESS));
      });
    });
