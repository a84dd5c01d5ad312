import { useRoomBelow } from "korvessa-ui/components/shared/lists/use-room-below";
import type { BoardProps } from "korvessa-ui/components/messages/types";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { Icon } from "korvessa-ui/components/shared/icon";
import { Loading } from "korvessa-ui/components/shared/loading";
import { Conversation } from "korvessa-ui/containers/messages/flat/conversation";
import { Conversations } from "korvessa-ui/containers/messages/flat/conversations";
import byRecipientId from "korvessa-ui/containers/helpers/people/profiles/by-recipient-id";
import { MessagesCreate } from "korvessa-ui/containers/messages/create";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { useDeviceData } from "korvessa-ui/hooks/use-device-data";
import { useMayWrite } from "korvessa-ui/hooks/use-may-write";
import { useWayBack } from "korvessa-ui/hooks/use-way-back";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { useEffect, useState } from "korvessa-vendor/react";

type Props = BoardProps &
  Readonly<{
    /** The conversation that is open. */
    messageId?: string | undefined;
    /** To whom a new message goes. */
    recipientId?: string | undefined;
  }>;

type NewProps = BoardProps &
  Readonly<{
    recipientId?: string | undefined;
    onSent: (messageId: string) => void;
    onLeave: () => void;
  }>;

const BackToInbox = ({ onClick }: Readonly<{ onClick: () => void }>) => (
  <AppLink
    className="inbox_back"
    to={`/${APP_PATHS.INBOX}`}
    aria-label="Back to all conversations"
    onClick={(event) => {
      // The page is there already, below this one.
      event.preventDefault();
      onClick();
    }}
  >
    <Icon name="far fa-chevron-left" />
  </AppLink>
);

type SoughtProps = Readonly<{ recipient?: object | undefined; onAnswer: (isThere: boolean) => void }>;

/** Tells whether there is such a person, as soon as that is known. */
const Sought = byRecipientId()(function Sought({ recipient, onAnswer }: SoughtProps) {
  const isThere = recipient !== undefined;
  useEffect(() => onAnswer(isThere), [isThere, onAnswer]);
  return null;
});

/** The form waits for nobody: a link to somebody who is not there any more lets its reader choose others. */
function NewMessage({ recipientId: wantedId, forumId, forum, css, onSent, onLeave }: NewProps) {
  const [isThere, setIsThere] = useState(true);
  const recipientId = isThere ? wantedId : undefined;
  return (
    <section className="inbox_open m-new" aria-label="New message">
      <header className="inbox_open-header">
        {/* A message to somebody has an address of its own, from which the page's header leads back. */}
        {!wantedId && <BackToInbox onClick={onLeave} />}
        <h2 className="inbox_title">New message</h2>
      </header>
      {wantedId && <Sought recipientId={wantedId} onAnswer={setIsThere} />}
      {!isThere && (
        <p className="new-message_closed" role="status">
          <Icon name="far fa-user-slash" /> This person is not there any more. Choose who gets your message.
        </p>
      )}
      <MessagesCreate
        key={recipientId}
        form={`privateMessageForm-${wantedId ?? "new"}`}
        forum={forum}
        forumId={forumId}
        recipientId={recipientId}
        isPrivate
        requireRecipients
        showAvatar={false}
        autoFocus
        css={css}
        onMessageSent={onSent}
      />
    </section>
  );
}

const Invitation = () => (
  <section className="inbox_open m-empty">
    <EmptyState icon="fal fa-comments" showTitle={false} text="Choose a conversation, or begin a new one." />
  </section>
);

/** Keeps the place of a conversation until that is there. */
const Coming = () => (
  <div className="inbox_open m-coming">
    <Loading />
  </div>
);

/** An inbox: the conversations, and beside them the one that is open. A phone shows one of the two. */
export function FlatMessages({ messageId, recipientId, ...board }: Props) {
  const { isMobile } = useDeviceData({ name: "FlatMessages" });
  const appRouter = useAppRouter();
  const frame = useRoomBelow<HTMLDivElement>();
  const mayWrite = useMayWrite({ isPrivate: true });
  const [isWriting, setIsWriting] = useState(false);
  // Whoever opens a conversation has given up the new one.
  const placeId = messageId ?? recipientId;
  const [shownId, setShownId] = useState(placeId);
  if (shownId !== placeId) {
    setShownId(placeId);
    setIsWriting(false);
  }
  const isNew = isWriting || recipientId !== undefined;
  // Also when the link leads to where the page is already.
  const leaveNew = (): void => setIsWriting(false);
  useWayBack(isMobile && isWriting, leaveNew);
  const open = (id: string): void => {
    leaveNew();
    const address = `/${APP_PATHS.INBOX}/${id}`;
    // Nobody comes back to a form that is done. Beside the list it is no page of its own.
    if (isMobile || recipientId) appRouter?.replace(address);
    else appRouter?.push(address);
  };
  /** With its first message the whole conversation goes, and whoever has deleted it leaves its page. */
  const destroy = async (id: string): Promise<void> => {
    await board.destroy(id);
    if (id === messageId) appRouter?.push(`/${APP_PATHS.INBOX}`);
  };
  const isOpen = isNew || messageId !== undefined;
  return (
    <div className="inbox" ref={frame}>
      {(!isMobile || !isOpen) && (
        <Conversations
          {...board}
          openId={messageId}
          onOpen={leaveNew}
          onNew={mayWrite ? () => setIsWriting(true) : undefined}
        />
      )}
      {isNew && (
        <NewMessage
          {...board}
          key={isWriting ? undefined : recipientId}
          recipientId={isWriting ? undefined : recipientId}
          onSent={open}
          onLeave={leaveNew}
        />
      )}
      {!isNew && messageId && (
        <>
          <Coming />
          <Conversation {...board} key={messageId} messageId={messageId} destroy={destroy} />
        </>
      )}
      {!isOpen && !isMobile && <Invitation />}
    </div>
  );
}
