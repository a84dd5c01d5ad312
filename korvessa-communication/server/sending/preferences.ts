import type Campaign from "korvessa-collections/models/communication/campaign";
import type Profile from "korvessa-collections/models/people/profile";
import { memberOf } from "korvessa-utilities/common/operation";
import { MESSAGE_CATEGORY } from "korvessa-utilities/constants/communication/message-category";
import { MODALITY, type Modality } from "korvessa-utilities/constants/communication/modality";
import type { NotificationType } from "korvessa-utilities/constants/notifications";

/** Who asks for a link gets it, whatever else they do not want to read. */
const ASKED_FOR: readonly (string | undefined)[] = [
  MESSAGE_CATEGORY.AUTH_LINK_MESSAGE,
  MESSAGE_CATEGORY.PASSWORD_RESET_LINK_MESSAGE,
];

/** In-app notifications have no switch of their own. */
const CHANNELS = new Map<Modality, "email" | "push" | "bulletin">([
  [MODALITY.EMAIL, "email"],
  [MODALITY.PUSH_NOTIFICATION, "push"],
  [MODALITY.BULLETIN, "bulletin"],
]);

/** Whether somebody wants to hear of such things in this way, and may. */
export function isWanted(
  modality: Modality,
  { messageCategory }: Pick<Campaign, "messageCategory">,
  { membership }: Pick<Profile, "membership">,
  type: NotificationType,
): boolean {
  if (ASKED_FOR.includes(messageCategory)) return true;
  const { communicationPreferences: own, disabledCommunications: disabled } = membership;
  if (memberOf(own?.all, type) === false) return false;
  const channel = CHANNELS.get(modality);
  return !channel || (!own?.[channel]?.disableAll && !disabled?.[channel]?.disableAll);
}
