/*
 * Draws a chat with its form, and opens a panel of answers beside it when a line's replies are
 * asked for. The chosen line is kept in state, but the panel gets only its id and follows the
 * message by that. Lines, forms and the panel share the board's props, such as the forum and the
 * styles. A note above the main form warns members whose profile is hidden, unless the chat is
 * private.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { Empty } from "korvessa-ui/components/messages/chat/empty";
import { useOverlay } from "korvessa-ui/components/messages/chat/hooks";
import { Lines } from "korvessa-ui/components/messages/chat/lines";
import { Message as Line } from "korvessa-ui/components/messages/chat/thread/message";
import type { BoardProps, Message } from "korvessa-ui/components/messages/types";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { Loading } from "korvessa-ui/components/shared/loading";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import { messageById } from "korvessa-ui/containers/helpers/messages/by-id";
import { ChatReplies } from "korvessa-ui/containers/messages/chat/chat-replies";
import { chatLinesData } from "korvessa-ui/containers/messages/chat/lines";
import { MessagesCreate } from "korvessa-ui/containers/messages/create";
import { NotFound } from "korvessa-ui/containers/messages/not-found";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useMayWrite } from "korvessa-ui/hooks/use-may-write";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { useState } from "korvessa-vendor/react";

type Props = BoardProps &
  Readonly<{
    /** The beginning of the chat, to which its lines reply. */
    messageId?: string | undefined;
    /**
     * Taken as empty when absent, which together with isLoading decides between the loader and the
     * lines.
     */
    messages?: readonly Message[] | undefined;
    isLoading?: boolean | undefined;
    PaginableManager: Manager;
  }>;

/**
 * onClose serves both the cross in the panel's header and the cancelling of the answer form.
 */
type PanelProps = BoardProps & Readonly<{ messageId: string; onClose: () => void }>;

/** The line itself is followed too: somebody may delete it while it is being answered. */
const Answers = messageById()(
  ({ message, onClose, ...board }: PanelProps & Readonly<{ message?: Message | undefined }>) =>
    message ? (
      <>
        <div className="chat_panel-line">
          <Line message={message} destroy={board.destroy} isHeaderReplyEnabled={false} />
        </div>
        <ChatReplies
          communityId={board.communityId}
          forumId={board.forumId}
          messageId={message._id}
          destroy={board.destroy}
        />
        <MessagesCreate
          form={`newMessageForm-${message._id}`}
          forumId={board.forumId}
          parentId={message._id}
          css={board.css}
          useShortForm
          autoFocus
          showAvatar={false}
          textareaPlaceholder="Reply"
          onCancel={onClose}
        />
      </>
    ) : (
      <NotFound />
    ),
);

/**
 * The key makes the answers start afresh when another line is chosen, so nothing typed for one
 * line is carried to the next. The header stands outside them, so the panel can still be closed
 * when its line has been deleted.
 */
const Panel = (props: PanelProps) => (
  <section className="chat chat_panel" aria-label="Replies">
    <header className="chat_panel-header">
      <h3 className="chat_panel-title">Replies</h3>
      <button type="button" className="chat_panel-close" aria-label="Close" onClick={props.onClose}>
        <Icon name="far fa-times" />
      </button>
    </header>
    <Answers key={props.messageId} {...props} />
  </section>
);

/** A line appears with its author, and those who hide are only known to whom they meet in private. */
function HiddenNote({ forumId }: Pick<BoardProps, "forumId">) {
  // Only an explicit false counts as hidden; a missing profile, membership or setting shows no
  // note.
  const isHidden = memberProfile(useCurrentUser().profile)?.membership?.isVisible === false;
  // The forum is read inside the tracker, so the note follows when the forum arrives or changes.
  const isPrivate = useTracker(() => {
    const forum = forumId ? getCollection(COLLECTIONS_NAMES.MESSAGES_FORUMS).findOne(forumId) : undefined;
    // A chat is private through its forum or through the meeting the forum belongs to. While no
    // forum is found this is false, so a hidden member sees the note.
    return Boolean(forum?.isPrivate || forum?.meeting()?.isPrivate);
  }, [forumId]);
  if (!isHidden || isPrivate) return null;
  return (
    <p className="chat_hidden-note">
      Your profile is hidden, so other members do not see what you write here.{" "}
      <AppLink to={`/${APP_PATHS.NOTIFICATION_SETTINGS}`}>Change this</AppLink>
    </p>
  );
}

/** A chat: its lines, the form for the next one, and beside a line what was answered to it. */
function Chat({ messages = [], isLoading, messageId, PaginableManager, ...board }: Props) {
  // This is set a moment after the panel is opened or closed, so it can lag behind isVisible.
  const [answered, setAnswered] = useState<Message | null>(null);
  // On the first click isVisible turns true while answered is still null, and the panel waits for
  // the line. On closing, isVisible turns false at once and the panel goes before answered is
  // cleared. A click on another line keeps the old answers until the new line is set.
  const { open, close, isVisible } = useOverlay<[Message]>({ afterOpenClose: setAnswered });
  // This governs the reply action in the headers of the lines; the forms below are drawn
  // regardless of it.
  const mayWrite = useMayWrite({ forumId: board.forumId });
  // The loader takes the whole body only while there are no lines. Once some are there, isLoading
  // goes to Lines instead, so loading more does not take away what is being read. The main form
  // and the panel's form are named by different messages, which keeps their contents apart.
  return (
    <div className="chat">
      {messages.length === 0 && isLoading ? (
        <div className="chat_body">
          <Loading />
        </div>
      ) : (
        <Lines
          messages={messages}
          empty={<Empty />}
          isLoading={isLoading}
          PaginableManager={PaginableManager}
          destroy={board.destroy}
          linkTarget="_blank"
          isHeaderReplyEnabled={mayWrite}
          showThreadReply
          onThreadReplyExpandClick={open}
        />
      )}
      <HiddenNote forumId={board.forumId} />
      <MessagesCreate
        form={`newMessageForm-${messageId}`}
        forumId={board.forumId}
        css={board.css}
        useShortForm
        showAvatar={false}
      />
      {isVisible && answered && <Panel {...board} messageId={answered._id} onClose={close} />}
    </div>
  );
}

export const ChatMessages = chatLinesData(Chat);
