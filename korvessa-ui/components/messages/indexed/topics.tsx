/*
 * Draws the index with its toolbar, its search box and the list of topics page by page. Two things
 * decide about the search box: showSearch, which the caller toggles, and searchBy, whose entries
 * mean that a search is on; either one shows it. A topic that is being written is put in front of
 * the loaded ones. Loading further pages is left to the components of PaginableManager, and
 * searching to the handlers in the props.
 */
import { List } from "korvessa-ui/components/messages/indexed/list";
import { NoTopics } from "korvessa-ui/components/messages/no-topics";
import { SearchInput } from "korvessa-ui/components/messages/search";
import { keyboardSearchable } from "korvessa-ui/components/messages/searchable";
import { Icon } from "korvessa-ui/components/shared/icon";
import { Loading } from "korvessa-ui/components/shared/loading";
import { ButtonLoader } from "korvessa-ui/components/shared/tables/grouped/button-loader";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import { IndexList } from "korvessa-ui/containers/messages/helpers/index-list";
import { compose } from "korvessa-ui/util/compose/composer";
import type { ComponentProps } from "korvessa-vendor/react";

type Search = ComponentProps<typeof SearchInput>;

type Props = Omit<ComponentProps<typeof List>, "messages"> &
  Readonly<{
    styleName: StyleName;
    /**
     * Undefined is treated like an empty list.
     */
    messages?: ComponentProps<typeof List>["messages"] | undefined;
    isLoading?: boolean | undefined;
    PaginableManager: Manager;
    showSearch: boolean;
    toggleShowSearch: () => void;
    /** Begins a topic; only where there is a forum for it. */
    onAddNewMessage?: (() => void) | undefined;
    /**
     * Only the default value of the box, which keeps its own text from then on.
     */
    searchText: string;
    onSearchChange: Search["onChange"];
    onSearchClear: Search["onClear"];
    onSearchKeyDown: Search["onKeyDown"];
    searchBy?: readonly unknown[] | undefined;
  }>;

function TopicsList(props: Props) {
  const { messages = [], isLoading, PaginableManager, styleName, showSearch, toggleShowSearch } = props;
  const { newMessage, onAddNewMessage, onSearchChange, onSearchClear, onSearchKeyDown } = props;
  const isSearching = (props.searchBy?.length ?? 0) > 0;
  // A search from an earlier visit is still on, and is seen.
  const hasSearchBox = showSearch || isSearching;
  const { messageId, onSelectThread, isSystemPage, widgetConfig, css } = props;
  // Renamed because List is already the component that draws the topics; Listed is the frame
  // around it.
  const { List: Listed, LoaderTop, LoaderBottom } = PaginableManager;
  // With a new topic the list is never empty, so neither the loading sign nor the notice about
  // missing topics takes its place.
  const shown = newMessage ? [newMessage, ...messages] : messages;
  const list = { messageId, newMessage, onSelectThread, isSystemPage, widgetConfig, css };
  // Focusing a box that is there only because of an earlier search turns showSearch on. It then
  // stays when the search is cleared while the reader is typing.
  return (
    <div {...styleName("index", "board_index")}>
      <div className="board_toolbar">
        {onAddNewMessage && (
          <button type="button" {...styleName("button", "m-small")} onClick={onAddNewMessage}>
            <Icon name="far fa-plus" /> New discussion
          </button>
        )}
        <button
          type="button"
          className="board_search-toggle"
          aria-label="Search"
          aria-expanded={hasSearchBox}
          onClick={() => {
            // Nobody sees any more what a closed search has narrowed the list to.
            if (isSearching) onSearchClear();
            // With showSearch false and a search still on, the two differ: clearing alone closes
            // the box, and a toggle would open it again. If both are true, the search is cleared
            // and the box toggled shut; if both are false, the toggle opens it.
            if (showSearch === hasSearchBox) toggleShowSearch();
          }}
        >
          <Icon name={`far fa-${hasSearchBox ? "times" : "search"}`} />
        </button>
      </div>
      {hasSearchBox && (
        <SearchInput
          className="searchBox"
          placeholder="Search discussions"
          defaultValue={props.searchText}
          autoFocus={showSearch}
          onFocus={() => showSearch || toggleShowSearch()}
          onChange={onSearchChange}
          onClear={onSearchClear}
          onKeyDown={onSearchKeyDown}
        />
      )}
      {shown.length === 0 && (isLoading ? <Loading /> : <NoTopics isSearching={isSearching} />)}
      {shown.length > 0 && (
        <Listed component={IndexList}>
          <LoaderTop component={ButtonLoader} loading={isLoading} />
          <List {...list} messages={shown} />
          <LoaderBottom component={ButtonLoader} loading={isLoading} />
        </Listed>
      )}
    </div>
  );
}

/** The index of all discussions, to search it and to begin another one. */
export const Topics = compose(styleNames(), keyboardSearchable())(TopicsList);
