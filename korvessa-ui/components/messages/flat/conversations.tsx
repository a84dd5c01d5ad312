/*
 * Draws the list column of the inbox: a toolbar with the search field and an optional button for a
 * new message, and below it the conversations. The conversations, search state and handlers all
 * come from props, so nothing is fetched or kept here. Each message is drawn as a level 0 thread
 * inside a paginated item, and the one whose id equals the open id is marked active.
 */
import { SearchInput } from "korvessa-ui/components/messages/search";
import { keyboardSearchable } from "korvessa-ui/components/messages/searchable";
import { Thread } from "korvessa-ui/components/messages/flat/thread";
import type { BoardProps, Message } from "korvessa-ui/components/messages/types";
import { Icon } from "korvessa-ui/components/shared/icon";
import { Loading } from "korvessa-ui/components/shared/loading";
import { ButtonLoader } from "korvessa-ui/components/shared/tables/grouped/button-loader";
import type { PaginableRef } from "korvessa-ui/composers/paginable/element-refs";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import { Empty } from "korvessa-ui/containers/messages/flat/empty";
import { List } from "korvessa-ui/containers/messages/helpers/list";
import type { ComponentProps, ReactNode } from "korvessa-vendor/react";

type Search = ComponentProps<typeof SearchInput>;

type Props = BoardProps &
  Readonly<{
    /**
     * Undefined is treated as an empty list, so what is drawn then depends on the loading flag.
     */
    messages?: readonly Message[] | undefined;
    isLoading?: boolean | undefined;
    PaginableManager: Manager;
    /** The conversation that stands beside the list. */
    openId?: string | undefined;
    onOpen: () => void;
    /**
     * Only its length matters here: it chooses the text for an empty list and does not filter
     * anything.
     */
    searchBy?: readonly unknown[] | undefined;
    /** Begins a conversation; only for those who may. */
    onNew?: (() => void) | undefined;
    /**
     * Goes to the field as its default value, not as a controlled one.
     */
    searchText: string;
    onSearchChange: Search["onChange"];
    onSearchClear: Search["onClear"];
    onSearchKeyDown: Search["onKeyDown"];
  }>;

/**
 * Gives the item a plain element to hold the ref, so the thread need not take one.
 */
const Row = ({ row, paginableRef }: Readonly<{ row: ReactNode; paginableRef?: PaginableRef }>) => (
  <div ref={paginableRef}>{row}</div>
);

/** The member's conversations, the one in which somebody has written last first. */
function ConversationsList({
  messages = [],
  isLoading,
  PaginableManager,
  openId,
  onOpen,
  onNew,
  ...props
}: Props) {
  const { communityId, destroy, onSearchChange, onSearchClear, onSearchKeyDown } = props;
  // A missing list and an empty one both count as no search: undefined gives 0, and 0 > 0 is
  // false.
  const isSearching = (props.searchBy?.length ?? 0) > 0;
  // Renamed because List is already the imported component, which is passed to this one to draw
  // with.
  const { List: Listed, Item, LoaderTop, LoaderBottom } = PaginableManager;
  // With no messages, either the loading sign or a text for the empty list shows, never both. With
  // at least one, the list stays while more are loading, and the loaders at its top and bottom get
  // the flag instead.
  return (
    <section className="inbox_list" aria-label="Conversations">
      <div className="inbox_toolbar">
        <SearchInput
          className="searchBox"
          placeholder="Search messages"
          defaultValue={props.searchText}
          onChange={onSearchChange}
          onClear={onSearchClear}
          onKeyDown={onSearchKeyDown}
        />
        {onNew && (
          <button
            type="button"
            className="inbox_new"
            aria-label="New message"
            title="New message"
            onClick={onNew}
          >
            <Icon name="far fa-edit" />
          </button>
        )}
      </div>
      {messages.length === 0 && isLoading && <Loading />}
      {messages.length === 0 &&
        !isLoading &&
        (isSearching ? <p className="inbox_nothing">Nothing found.</p> : <Empty isPrivate />)}
      {messages.length > 0 && (
        <Listed component={List}>
          <LoaderTop component={ButtonLoader} loading={isLoading} />
          {messages.map((message) => (
            <Item
              key={message._id}
              component={Row}
              name={message._id}
              item={message}
              row={
                <Thread
                  className={message._id === openId ? "m-active" : undefined}
                  communityId={communityId}
                  message={message}
                  level={0}
                  destroy={destroy}
                  onOpen={onOpen}
                />
              }
            />
          ))}
          <LoaderBottom component={ButtonLoader} loading={isLoading} />
        </Listed>
      )}
    </section>
  );
}

export const Conversations = keyboardSearchable()(ConversationsList);
