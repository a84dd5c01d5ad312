/*
 * Turns the payload of a flash into a card model, or into null where nothing is to be shown. The
 * message's length and the flash's type settle which text becomes the title and which the
 * description. Both handlers of the card share one closing step, which does something only when a
 * dispatch was given.
 */
import { close } from "korvessa-ui/actions/flashes";
import type { FlashPayload } from "korvessa-ui/actions/flashes";
import type { CardModel } from "korvessa-ui/components/widgets/notifications/builders/card-model";
import type { AppDispatch } from "korvessa-ui/store-state";
import { _console } from "korvessa-utilities/common/console";
import { FLASH_ICONS, FLASH_STRINGS } from "korvessa-utilities/constants/flashes";
import type { FlashType } from "korvessa-utilities/constants/flashes";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { upperFirst } from "korvessa-vendor/lodash";

/** An icon may be given by its name alone, as in "gamepad-alt". */
const classesOf = (icon: string | undefined): string | undefined =>
  icon && !icon.includes("fa-") ? `far fa-${icon}` : icon;

/** A longer message stands below the title. */
const LONGEST_TITLE = 15;

const isFlashType = (type: string | undefined): type is FlashType =>
  type !== undefined && type in FLASH_STRINGS;

/** A short message to the user. Some are for the phone app alone. */
export function flashNotificationBuilder(
  payload: FlashPayload | null | undefined,
  dispatch?: AppDispatch,
): CardModel | null {
  if (!payload) {
    _console.log("No payload was passed to builder");
    return null;
  }
  if (payload.mobileOnly && !isCordova()) return null;
  const { type, message, description, jobId, actions, duration, onClick, onClose, closeOnClick } = payload;
  // The presence of the key decides, not its value: `_id` is read only where the payload has no
  // `id` key.
  const id = "id" in payload ? payload.id : payload._id;
  // With no description, a message of 16 characters moves below and the type's own text becomes
  // the title; one of 15 stays the title.
  const isLong = typeof message === "string" && message.length > LONGEST_TITLE && !description;
  const kind = isFlashType(type) ? type : undefined;
  // Also serves as `dataCy`, which is therefore undefined for a job or a flash with its own icon.
  const usualIcon = !jobId && !payload.icon && kind ? FLASH_ICONS[kind] : undefined;
  const closeThis = (): void => void dispatch?.(close(id));
  return {
    _id: id,
    type,
    icon: jobId ? "fas fa-spinner" : (classesOf(payload.icon) ?? usualIcon),
    title: isLong ? upperFirst(kind ? FLASH_STRINGS[kind] : (type ?? "")) : message || payload.title,
    description: isLong ? message : description,
    isUnread: false,
    duration,
    ...(actions && actions.length > 0 && { actions }),
    dataCy: usualIcon,
    // The payload's handler runs before the flash is closed.
    onClick: () => {
      onClick?.();
      if (closeOnClick) closeThis();
    },
    onDismiss: () => {
      onClose?.();
      closeThis();
    },
  };
}
