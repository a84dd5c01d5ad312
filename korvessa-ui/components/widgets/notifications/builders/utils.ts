/*
 * Picks the builder for a notification, a flash or a campaign's run log and hands it what it
 * needs. Each builder may answer with null, which becomes an empty card here, so callers get an
 * object in any case. The order of the checks matters, since each one relies on what those before
 * it have ruled out.
 */
import type {
  CardInput,
  CardModel,
  FormatMessage,
  NotificationDocument,
} from "korvessa-ui/components/widgets/notifications/builders/card-model";
import { campaignsBuilder } from "korvessa-ui/components/widgets/notifications/builders/campaigns-builder";
import { flashNotificationBuilder } from "korvessa-ui/components/widgets/notifications/builders/flash-notification-builder";
import { leadBuilder } from "korvessa-ui/components/widgets/notifications/builders/lead-builder";
import { meetingsBuilder } from "korvessa-ui/components/widgets/notifications/builders/meetings-builder";
import {
  privateMessageBuilder,
  publicMessageBuilder,
} from "korvessa-ui/components/widgets/notifications/builders/messages-builder";
import { talkNowBuilder } from "korvessa-ui/components/widgets/notifications/builders/talk-now-builder";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { AppDispatch } from "korvessa-ui/store-state";
import { TYPES } from "korvessa-utilities/constants/notifications";
import type { NotificationType } from "korvessa-utilities/constants/notifications";

export {
  seeDetailsAction,
  stripHtml,
  truncate,
} from "korvessa-ui/components/widgets/notifications/builders/texts";

type Build = (
  notification: NotificationDocument,
  formatMessage: FormatMessage,
  dispatch?: AppDispatch,
) => CardModel | null;

/**
 * Types without an entry go to `meetingsBuilder`, so a new type needs an entry here or one in that
 * builder's own table; otherwise its card is empty.
 */
const BUILDERS: Readonly<Partial<Record<NotificationType, Build>>> = {
  [TYPES.LEAD]: leadBuilder,
  [TYPES.MESSAGE_PUBLIC]: publicMessageBuilder,
  [TYPES.MESSAGE_PRIVATE]: privateMessageBuilder,
  [TYPES.TALK_NOW_MISSED_CALL]: talkNowBuilder,
};

/**
 * Flashes and notifications are told apart by this key alone, whatever its value.
 */
const isNotification = (input: CardInput): input is NotificationDocument => "recipientPersonId" in input;

/** Without a provider of texts a message is the one that its builder names. */
const plain: FormatMessage = ({ defaultMessage }, values = {}) =>
  defaultMessage.replaceAll(/\{(\w+)\}/g, (_, name: string) => values[name] ?? "");

/** The card of a notification or a flash; an empty one where there is nothing to show. */
export function buildNotification(
  input: CardInput | null | undefined,
  dispatch?: AppDispatch,
  formatMessage: FormatMessage = plain,
  modality?: string,
  campaignRunLog?: RecordIn<"communication-campaignRunLogs"> | null,
): CardModel {
  // Has to come first: the next line would treat the missing input as a flash and give an empty
  // card.
  if (campaignRunLog && !input) return campaignsBuilder({ campaignRunLog, modality }) ?? {};
  if (!input || !isNotification(input)) return flashNotificationBuilder(input, dispatch) ?? {};
  // Campaigns stand outside the table because their builder takes named arguments, among them the
  // modality and the run log.
  if (input.type === TYPES.CAMPAIGN)
    return campaignsBuilder({ notification: input, modality, campaignRunLog }) ?? {};
  const build = BUILDERS[input.type] ?? meetingsBuilder;
  return build(input, formatMessage, dispatch) ?? {};
}
