/*
 * Decides what a board shows: the index of topics, the form for a new topic, an open thread or an
 * invitation to choose one. This follows from messageId and newMessage, and newMessage wins when
 * both are set. A wide screen has the index and the open side together, a phone exactly one of
 * them. Which topic is open is not stored here: choosing, cancelling, sending and closing go out
 * through callbacks and come back as changed props.
 */
import type { BoardProps, Message } from "korvessa-ui/components/messages/types";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { Icon } from "korvessa-ui/components/shared/icon";
import { useRoomBelow } from "korvessa-ui/components/shared/lists/use-room-below";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { MessagesCreate } from "korvessa-ui/containers/messages/create";
import { Thread } from "korvessa-ui/containers/messages/indexed/thread/thread";
import { Topics } from "korvessa-ui/containers/messages/indexed/topics";
import { useFocusOnOpen } from "korvessa-ui/hooks/use-focus-on-open";
import { useMayWrite } from "korvessa-ui/hooks/use-may-write";
import { useReturnToIndex } from "korvessa-ui/hooks/use-return-to-index";
import { useWayBack } from "korvessa-ui/hooks/use-way-back";
import type { ComponentProps } from "korvessa-vendor/react";

type Handlers = Pick<
  ComponentProps<typeof Topics>,
  "onSelectThread" | "onAddNewMessage" | "showSearch" | "toggleShowSearch"
>;

type Props = BoardProps &
  Handlers &
  Readonly<{
    styleName: StyleName;
    /** The open topic. */
    messageId?: string | undefined;
    /**
     * Its presence alone opens the form, and its forumId tells where the topic will be created.
     */
    newMessage?: Message | undefined;
    isMobile: boolean;
    isSystemPage?: boolean | undefined;
    /** How the topics are sorted; without it those with the latest answers come first. */
    sortBy?: unknown;
    onCancel: () => void;
    onMessageSent: (messageId: string) => void;
    onClose: () => void;
  }>;

/**
 * Appears only beside the index: on a phone with nothing open the whole open side is left out.
 */
const Invitation = () => (
  <EmptyState icon="fal fa-comments" showTitle={false} text="Choose a discussion to read it." />
);

/** The discussions of a community: the index, and beside it the open one. A phone shows one of the two. */
function Board({ styleName, messageId, newMessage, isMobile, ...props }: Props) {
  // The props are peeled off in steps, so that board keeps what Thread takes as a whole. The
  // destroy made below is passed after that spread and therefore replaces the one inside it.
  const { onCancel, onMessageSent, onClose, onSelectThread, onAddNewMessage, ...rest } = props;
  const { showSearch, toggleShowSearch, isSystemPage, sortBy, ...board } = rest;
  const isOpen = newMessage !== undefined || Boolean(messageId);
  useWayBack(isMobile && newMessage !== undefined, onCancel);
  // Without this right Topics receives no onAddNewMessage and draws no button for a new
  // discussion.
  const mayWrite = useMayWrite({});
  /** Whoever deletes the open topic is not shown that it is gone. */
  const destroy = async (id: string): Promise<void> => {
    // A rejected deletion goes on to the caller and closes nothing. Deleting an answer, whose id
    // is not messageId, leaves the topic open.
    await board.destroy(id);
    if (id === messageId) onClose();
  };
  const frame = useRoomBelow<HTMLDivElement>();
  const openRef = useFocusOnOpen(messageId, ".index_item");
  const isIndexHidden = isMobile && isOpen;
  const notePlace = useReturnToIndex(isIndexHidden);
  // The key on Thread mounts it anew for each topic, so no state is carried from one discussion
  // into the next. The way back on a phone is left out only for an open topic on a system page; a
  // new topic has it there too.
  return (
    <div ref={frame} {...styleName("body", "board")}>
      {!isIndexHidden && (
        <Topics
          css={board.css}
          widgetConfig={board.widgetConfig}
          messageId={messageId}
          newMessage={newMessage}
          isSystemPage={isSystemPage}
          order={sortBy}
          showSearch={showSearch}
          toggleShowSearch={toggleShowSearch}
          onAddNewMessage={mayWrite ? onAddNewMessage : undefined}
          onSelectThread={(event, thread) => {
            // Has to come before onSelectThread: the open topic takes the index off the screen on
            // a phone, and its place could no longer be noted.
            if (isMobile) notePlace();
            onSelectThread(event, thread);
          }}
        />
      )}
      {(!isMobile || isOpen) && (
        <div
          ref={openRef}
          {...styleName("threadContent", "board_open")}
          role="region"
          aria-label="Open discussion"
          tabIndex={-1}
        >
          {isMobile && !(isSystemPage && messageId && !newMessage) && (
            <button type="button" className="board_back" onClick={newMessage ? onCancel : onClose}>
              <Icon name="far fa-chevron-left" /> All discussions
            </button>
          )}
          {newMessage && (
            <div className="article">
              <MessagesCreate
                form="newTopicForm"
                forumId={newMessage.forumId ?? undefined}
                css={board.css}
                showHeader
                showSubject
                autoFocus
                textareaPlaceholder="What is it about?"
                onCancel={onCancel}
                onMessageSent={onMessageSent}
              />
            </div>
          )}
          {!newMessage && messageId && (
            <Thread {...board} key={messageId} messageId={messageId} mayWrite={mayWrite} destroy={destroy} />
          )}
          {!isOpen && <Invitation />}
        </div>
      )}
    </div>
  );
}

export const IndexedMessages = styleNames()(Board);
