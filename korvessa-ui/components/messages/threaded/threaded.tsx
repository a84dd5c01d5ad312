/*
 * Lays out a forum's board: a toolbar with search and the button for a new discussion, the form
 * for it, the post a link has led to, and the list of topics. Whether the form is open is the only
 * state kept here; the search text and its handlers come from outside. The right to write is
 * worked out once and handed to both the linked post and the topics, from where it travels down
 * through the levels. Topics start at level 0, on which the depth limit and the reply counts
 * further down rely.
 */
import { SearchInput } from "korvessa-ui/components/messages/search";
import { keyboardSearchable } from "korvessa-ui/components/messages/searchable";
import type { BoardProps } from "korvessa-ui/components/messages/types";
import { Icon } from "korvessa-ui/components/shared/icon";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { MessagesCreate } from "korvessa-ui/containers/messages/create";
import { LinkedPost } from "korvessa-ui/containers/messages/threaded/linked-post";
import { Threads } from "korvessa-ui/containers/messages/threaded/threads";
import { useMayWrite } from "korvessa-ui/hooks/use-may-write";
import { compose } from "korvessa-ui/util/compose/composer";
import { useState } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

type Search = ComponentProps<typeof SearchInput>;

type Props = BoardProps &
  Readonly<{
    styleName: StyleName;
    /** The post to which a link has led. */
    messageId?: string | undefined;
    /**
     * Reaches only the search input, as its `defaultValue`; the lists below are not given it.
     */
    searchText: string;
    onSearchChange: Search["onChange"];
    onSearchClear: Search["onClear"];
    onSearchKeyDown: Search["onKeyDown"];
  }>;

/** The discussions of a forum below each other, the pinned ones first, and the form that begins another. */
function Board({ styleName, searchText, onSearchChange, ...props }: Props) {
  // The search handlers are taken out here, as `styleName` and the other search properties are
  // above, so that `board` carries none of them into the lists.
  const { onSearchClear, onSearchKeyDown, ...board } = props;
  const { personId, forumId, messageId, css } = board;
  const [isWriting, setIsWriting] = useState(false);
  // For a visitor this changes nothing: their form is shown because `personId` is missing, not
  // because `isWriting` is set.
  const close = (): void => setIsWriting(false);
  // Has to stay above the early return, since hooks must run in the same order at every drawing,
  // with or without a forum.
  const mayWrite = useMayWrite({ forumId });
  // A session may be older than the event's wish for discussions, and then has none.
  if (!forumId) return null;
  // Button and form exclude each other. A member sees the button until they click it, provided
  // they may write; a visitor sees the form at once and never the button. The linked post is keyed
  // by its id, so following another link mounts it afresh instead of keeping the state of the last
  // one.
  return (
    <div {...styleName("body", "threads")}>
      <div className="board_toolbar">
        <SearchInput
          className="searchBox"
          placeholder="Search discussions"
          defaultValue={searchText}
          onChange={onSearchChange}
          onClear={onSearchClear}
          onKeyDown={onSearchKeyDown}
        />
        {!isWriting && personId && mayWrite && (
          <button type="button" {...styleName("button", "m-small")} onClick={() => setIsWriting(true)}>
            <Icon name="far fa-plus" /> New discussion
          </button>
        )}
      </div>
      {(isWriting || !personId) && (
        <div className="article">
          <MessagesCreate
            form={`newTopicForm-${forumId}`}
            forumId={forumId}
            css={css}
            showSubject
            autoFocus
            textareaPlaceholder="What is it about?"
            onCancel={close}
            onMessageSent={close}
          />
        </div>
      )}
      {messageId && <LinkedPost {...board} key={messageId} mayWrite={mayWrite} />}
      <Threads {...board} mayWrite={mayWrite} level={0} />
    </div>
  );
}

export const ThreadedMessages = compose(styleNames(), keyboardSearchable())(Board);
