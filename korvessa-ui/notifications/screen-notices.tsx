import type { FlashPayload } from "korvessa-ui/actions/flashes";
import { returnFocus, useFocusReturn } from "korvessa-ui/hooks/use-focus-return";
import NotificationCardWrapper from "korvessa-ui/components/widgets/notifications/notification-card-wrapper";
import { getFocusableElements } from "korvessa-utilities/common/accessibility";
import { isTouched } from "korvessa-utilities/common/is-touched";
import { isApp } from "korvessa-utilities/lib/app/is-app";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { message, Notification } from "korvessa-vendor/antd";
import { useEffect, useRef } from "korvessa-vendor/react";
import type { KeyboardEvent } from "korvessa-vendor/react";

/** Seconds on the screen, unless the flash says otherwise. */
const DURATION = 5;

const NOTICE = "notice";
const CLOSE_CONTROL = "notice-close";

/** At the top are the menu and the link to sign out; at the lower edge stands whether there is a connection. */
Notification.config({ placement: "bottomRight", bottom: 64 });

/** Within a frame of another site somebody may be typing too. */
const FIELDS = "input, textarea, select, [contenteditable], iframe";

/** Typing, or at what a button has opened beside itself, as a menu or filters: it closes when the focus leaves it. */
function isBusy(): boolean {
  const focused = document.activeElement;
  const openers = Array.from(document.querySelectorAll("button[aria-expanded=true]"));
  return focused?.matches(FIELDS) || openers.some(({ parentElement }) => parentElement?.contains(focused));
}

/** Where the focus was before notices took it: the last of several has it from the one before. */
let placeInPage: ReturnType<typeof useFocusReturn>;

/**
 * The content of a notice. In the attendee app it takes the focus, unless the user is busy: Enter and Space are then
 * a click on the flash, Escape closes it.
 */
function Content({ payload }: Readonly<{ payload: FlashPayload }>) {
  const content = useRef<HTMLDivElement>(null);
  const place = useFocusReturn();

  useEffect(() => {
    if (!place?.element.closest(`.${NOTICE}`)) placeInPage = place;
  }, [place]);

  useEffect(() => {
    const control = content.current?.closest(`.${NOTICE}`)?.querySelector<HTMLElement>(`.${CLOSE_CONTROL}`);
    if (isApp && control) control.tabIndex = -1;
    const closed = (): void => payload.onClose?.();
    control?.addEventListener("click", closed);
    return () => control?.removeEventListener("click", closed);
  }, [payload]);

  useEffect(() => {
    if (isApp && !isBusy()) content.current?.focus();
  }, [payload]);

  /** Behind a notice the page ends: Tab goes on from where the notice has taken the focus. */
  const leave = (event: KeyboardEvent<HTMLElement>): void => {
    const last = getFocusableElements(event.currentTarget).at(-1) ?? event.currentTarget;
    if (!placeInPage || event.target !== (event.shiftKey ? event.currentTarget : last)) return;
    returnFocus(placeInPage);
    if (event.shiftKey) event.preventDefault();
  };

  const press = (event: KeyboardEvent<HTMLElement>): void => {
    if (event.code === "Tab") return leave(event);
    if (event.code === "Escape") return payload.onClose?.();
    // A button of the card answers its keys itself.
    if (event.target !== event.currentTarget || !["Enter", "Space"].includes(event.code)) return;
    event.preventDefault();
    payload.onClick?.();
  };
  const focusable = isApp ? { tabIndex: 0, onKeyDown: press } : {};
  return (
    <div ref={content} {...focusable}>
      <NotificationCardWrapper payload={payload} />
    </div>
  );
}

/** What a finger has tapped counts as pointed at until it taps elsewhere: a notice would stay over the buttons below it. */
const waitsUnderPointer = (): boolean => !isTouched();

export function open(key: string, payload: FlashPayload): void {
  if (payload.mobileOnly && !isCordova()) return;
  const { duration } = payload;
  Notification.open({
    key,
    className: NOTICE,
    classNames: { close: CLOSE_CONTROL },
    description: <Content payload={payload} />,
    duration: typeof duration === "number" ? duration : DURATION,
    pauseOnHover: waitsUnderPointer(),
  });
}

export const close = (key: string): void => Notification.destroy(key);

/** A short word at the edge of the screen that something has been done. */
export const openMessage = (text: string): void =>
  void message.success({ content: text, pauseOnHover: waitsUnderPointer() });

/** In seconds: why something has failed takes longer to read than that it is done. */
const FAILURE_DURATION = 8;

export const openFailure = (text: string): void =>
  void message.error({ content: text, duration: FAILURE_DURATION, pauseOnHover: waitsUnderPointer() });

export function openProgress(key: string, text: string | undefined): void {
  if (text === undefined) message.destroy(key);
  else void message.loading({ key, content: text, duration: 0 });
}
