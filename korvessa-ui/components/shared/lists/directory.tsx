/*
 * Lays out a page-filling list: a toolbar to search and sort, the records as the caller draws
 * them, and a letter skipper for long lists. The component keeps no state; counts, terms and
 * handlers arrive as props and are passed on to the toolbar and the skipper. One condition,
 * `hasLetters`, decides both whether the skipper is drawn and whether the caller's `children`
 * receive a function that names a record's group. While records are loading, `children` is called
 * even for an empty list, so the notice that nothing was found waits until loading is over.
 */
import { EmptyList } from "korvessa-ui/components/shared/lists/empty";
import type { ListAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import { ListFrame } from "korvessa-ui/components/shared/lists/list-frame";
import LetterSkipper from "korvessa-ui/components/shared/quick-skipper/letters/quick-skipper";
import type { JumperState } from "korvessa-ui/components/shared/quick-skipper/use-jumper";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import type { Behavior } from "korvessa-ui/composers/paginable/options";
import type { TableEntry } from "korvessa-ui/composers/redux-table/actions";
import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";
import type { ToolbarProps } from "korvessa-ui/components/shared/lists/toolbar";
import { ListToolbar } from "korvessa-ui/containers/shared/lists/toolbar";
import { textOf } from "korvessa-utilities/common/operation";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";
import type { FilterTarget } from "korvessa-utilities/constants/filter-targets";
import type { ReactNode } from "korvessa-vendor/react";

type Letters = { scrollToLetter: Behavior<never, Readonly<{ letter: string }>> };

/** What the container of a directory brings, beside its records. */
export type DirectoryProps = WidgetViewProps &
  JumperState &
  Pick<TableEntry, "searchBy" | "sortBy"> &
  Pick<
    TableHandlers,
    "onSearch" | "onSearchByFields" | "onClearSearch" | "onSort" | "onQuickSkip" | "onLimit"
  > &
  Readonly<{
    isLoading?: boolean | undefined;
    /**
     * Compared with `MANY` to decide about the letters, whereas `totalCount` is just handed to the
     * toolbar.
     */
    filterCount: number;
    totalCount: number;
    profileAttributes: readonly ListAttribute[];
    page?: Readonly<{ name?: string | undefined }> | undefined;
    isMobile?: boolean | undefined;
    PaginableManager: Manager<never, Letters>;
  }>;

type Own = Readonly<{
  className: string;
  collectionName: CollectionName;
  filterTarget: FilterTarget;
  /**
   * Decided by the caller and not derived from the counts here. It has no effect as long as
   * `isLoading` is true.
   */
  isEmpty: boolean;
  /** How the list can be taken along. */
  exports?: Pick<ToolbarProps, "exportTypes" | "handleExport" | "isAppExportAllowed" | "showExportAllButton">;
  /** Is given what names the group of a record, where the list is long enough for groups. */
  children: (getGroup: ((record: object) => string | undefined) | undefined) => ReactNode;
}>;

/** Letters help where there are many. */
const MANY = 60;

/** A list that fills a page: who looks for somebody finds them, who looks around scrolls. */
export function Directory(props: DirectoryProps & Own) {
  const { styleName, tagName, style, className, isLoading, page, isMobile, PaginableManager } = props;
  const { filterCount, totalCount, profileAttributes, sortBy, searchBy, quickSkipperEnabled } = props;
  const { onSearch, onSearchByFields, onClearSearch, onSort, onQuickSkip, onLimit } = props;
  // The first sort alone names the groups: sorted by `lastName` and then `firstName`, records are
  // grouped by `lastName`. The optional steps keep a list without sorts from throwing.
  const field = sortBy?.[0]?.field ?? "";
  // Strictly more than `MANY`: a `filterCount` of 60 gives no letters, 61 does, provided the
  // skipper is enabled. `quickSkipperVisible` is left out on purpose of this condition: it merely
  // adds the `with-jumper` class, while the skipper stays mounted and keeps its toggle.
  const hasLetters = quickSkipperEnabled && filterCount > MANY;
  return (
    <ListFrame
      {...{ styleName, tagName, style }}
      className={["attendee", className, hasLetters && props.quickSkipperVisible && "with-jumper"]}
      title={isMobile ? undefined : page?.name}
      toolbar={
        <ListToolbar
          {...{ onSearch, onSearchByFields, onClearSearch, onSort, onQuickSkip, onLimit }}
          {...{ filterCount, totalCount, searchBy }}
          {...props.exports}
          attributes={profileAttributes}
          collectionName={props.collectionName}
          filterTarget={props.filterTarget}
          defaultSorts={sortBy}
          widgetConfig={{ _id: props.widgetConfig._id }}
        />
      }
      jumper={
        hasLetters && (
          <LetterSkipper
            attributes={profileAttributes}
            sortBy={sortBy}
            onQuickSkip={onQuickSkip}
            onToggleShow={props.onToggleQuickSkipperShow}
            PaginableManager={PaginableManager}
          />
        )
      }
    >
      {props.isEmpty && !isLoading ? (
        <EmptyList />
      ) : (
        props.children(hasLetters ? (record) => textOf(record, field) : undefined)
      )}
    </ListFrame>
  );
}
