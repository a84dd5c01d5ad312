/*
 * Builds a button component around one call, so that all buttons made from it share the state of
 * one request. A click sends the action with the id of the call, then runs `onResponse`, and after
 * a decline tells the person that they are now unavailable. A request that fails skips both later
 * steps.
 */
import { close, showFlashNotification } from "korvessa-ui/actions/flashes";
import Button from "korvessa-ui/components/forms/fields/button";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { Call } from "korvessa-ui/components/talk-now/hooks";
import type { useMethod } from "korvessa-ui/hooks/use-method";
import { useLocalStorage } from "korvessa-ui/hooks/use-local-storage";
import type { AppDispatch } from "korvessa-ui/store-state";
import { FLASH_ICONS, FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { TALK_NOW_RESPONSES } from "korvessa-utilities/constants/talk-now";
import type { ValueOf } from "korvessa-utilities/constants/table";
import { clsx } from "korvessa-vendor/clsx";

/**
 * The built component closes over these values, so new ones need a new component. React mounts a
 * new component type afresh, so a caller should build it only when one of them has changed.
 */
type Used = Readonly<{
  respondToCall: Pick<ReturnType<typeof useMethod>, "isLoading" | "call">;
  currentCall: Pick<Call, "_id"> | undefined;
  dispatch: AppDispatch;
}>;

type Props = Readonly<{
  className?: string;
  text: string;
  action: ValueOf<typeof TALK_NOW_RESPONSES> | "reschedule";
  /** Takes the place of the answer to the call. */
  onClick?: () => void;
  /**
   * Runs once the request has succeeded. It is not called when there is no current call, nor when
   * `onClick` has replaced the answer.
   */
  onResponse?: () => void;
}>;

const NOTICE_SECONDS = 10;

/** Makes the button that answers a call. While one answer is on its way, all buttons wait. */
export const buildActionButton = ({ respondToCall, currentCall, dispatch }: Used) =>
  function ActionButton({ className, text, action, onClick, onResponse }: Props) {
    const [{ availabilityHidden }, setNotification] = useLocalStorage("talkNowNotification", {
      availabilityHidden: false,
    });
    const { isLoading, call } = respondToCall;

    const tellOfAvailability = (id: string): void => {
      const hide = (event: Readonly<{ preventDefault(): void }>): void => {
        // The link leads to `#`; without this the click would also change the address.
        event.preventDefault();
        setNotification({ availabilityHidden: true });
        dispatch(close(id));
      };
      dispatch(
        showFlashNotification({
          id,
          message: 'Unavailable for "Talk Now"',
          type: FLASH_WARNING,
          icon: FLASH_ICONS[FLASH_WARNING],
          duration: NOTICE_SECONDS,
          description: (
            <>
              We automatically made you unavailable because you declined a call. Make yourself available when
              you&apos;re ready to take the next call.
              <br />
              <a href="#" className="d-block l-mt-10" onClick={hide}>
                Don&apos;t show this again
              </a>
            </>
          ),
        }),
      );
    };
    const respond = async (): Promise<void> => {
      if (!currentCall) return;
      await call({ action, _id: currentCall._id });
      onResponse?.();
      // The id of the call serves as that of the notice too, which lets the link inside close it.
      // Once `availabilityHidden` is stored, later declines pass without the notice.
      if (action === TALK_NOW_RESPONSES.DECLINE && !availabilityHidden) tellOfAvailability(currentCall._id);
    };
    return (
      <Button
        isAppButton
        type="button"
        className={clsx("button talkNow_action-button", className, isLoading && "m-disabled")}
        disabled={isLoading}
        // The hook keeps what has failed; the call itself shows how it stands.
        onClick={onClick ?? (() => void respond().catch(() => undefined))}
      >
        {isLoading && <Icon name="far fa-circle-notch fa-spin" />}
        {text}
      </Button>
    );
  };

export type ActionButton = ReturnType<typeof buildActionButton>;
