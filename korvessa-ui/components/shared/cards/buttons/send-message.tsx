/*
 * Draws a card button that starts a private message, or nothing where `mayMessage` refuses the
 * viewer. A click runs the caller's `onClick` first and then goes one of two ways. It either
 * pushes the inbox page for a new message, or hides the surrounding part and hands `recipientId`
 * to the list's own form.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { CardButtonProps } from "korvessa-ui/components/shared/cards/buttons/button";
import { mayMessage } from "korvessa-ui/components/shared/controls/permissions";
import type { Member, Recipient } from "korvessa-ui/components/shared/controls/permissions";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import type { Community } from "korvessa-ui/contexts/community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { Fragment } from "korvessa-vendor/react";
import type { MouseEvent } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";

type Props = CardButtonProps &
  Readonly<{
    community: Pick<Community, "_id">;
    profile: Member | null | undefined;
    recipient: Recipient | null | undefined;
    recipientId: string;
    /** Opens the list's own form for a message; a list that has none leaves it out. */
    setCurrentRecipient?: ((personId: string) => void) | undefined;
    setVisible?: ((isVisible: boolean) => void) | undefined;
    /** Leads to the page for a new message instead. */
    redirect?: boolean;
    appRouter: Pick<AppRouter, "push">;
  }>;

/** Begins a private message. */
export function SendMessageButton({
  Wrapper = Fragment,
  community,
  profile,
  recipient,
  recipientId,
  setCurrentRecipient,
  setVisible,
  redirect = false,
  appRouter,
  onClick,
  children = <FormattedMessage id="send.message" defaultMessage="Send message" />,
  className,
}: Props) {
  // Stands before the early return, because React needs the same hooks in the same order on each
  // render.
  const isAllowed = useTracker(() => mayMessage(community._id, profile, recipient));
  if (!isAllowed) return null;
  const write = (event: MouseEvent): void => {
    onClick?.(event);
    event.preventDefault();
    // A list without a form of its own ends up here even when `redirect` is false.
    if (redirect || !setCurrentRecipient) {
      // Handlers around the button, such as a card's link, could otherwise navigate a second time.
      // The way below lets the click go on.
      event.stopPropagation();
      appRouter.push(`/${APP_PATHS.INBOX}/new-message/${recipientId}`);
      return;
    }
    setVisible?.(false);
    setCurrentRecipient(recipientId);
  };
  return (
    <Wrapper>
      <AppLink className={className} onClick={write}>
        {children}
      </AppLink>
    </Wrapper>
  );
}

export default SendMessageButton;
