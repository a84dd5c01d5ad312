import type { FlashPayload } from "korvessa-ui/actions/flashes";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { ReactNode } from "korvessa-vendor/react";

export type NotificationDocument = RecordIn<"notifications">;

/** What a card can be made of: a stored notification, or a flash. */
export type CardInput = NotificationDocument | FlashPayload;

/** Gives a text in the community's words. */
export type FormatMessage = (
  message: Readonly<{ id: string; defaultMessage: string }>,
  values?: Readonly<Record<string, string>>,
) => string;

export type CardAction = Readonly<{
  text: string;
  /** One of `NOTIFICATION_ACTIONS`, or a flash's own. */
  type?: string;
  onClick: (around: Readonly<{ appRouter: AppRouter | undefined }>) => void;
}>;

/** What a notification card shows. */
export type CardModel = Readonly<{
  _id?: string | undefined;
  type?: string | undefined;
  createdAt?: Date | undefined;
  /** The card's category. */
  headerText?: string | undefined;
  title?: ReactNode;
  description?: ReactNode;
  icon?: string | undefined;
  image?: string | undefined;
  /** The picture of the person concerned. */
  avatarUrl?: string | undefined;
  /** Whose initials stand there as long as there is no picture. */
  avatarName?: string | undefined;
  /** Where a click on the card leads. */
  redirectTo?: string | undefined;
  redirectShouldOpenOnNewTab?: boolean | undefined;
  isUnread?: boolean | undefined;
  actions?: readonly CardAction[] | undefined;
  onClick?: (() => void) | undefined;
  onDismiss?: (() => void) | undefined;
  /** Seconds on the screen. */
  duration?: number | undefined;
  dataCy?: string | undefined;
}>;
