import { PersonListItem } from "korvessa-ui/components/people/person-list-item";
import EmptyList from "korvessa-ui/components/shared/lists/empty";
import type { ListAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import { ListFrame } from "korvessa-ui/components/shared/lists/list-frame";
import ListListing from "korvessa-ui/components/shared/lists/listing";
import LetterSkipper from "korvessa-ui/components/shared/quick-skipper/letters/quick-skipper";
import type { JumperState } from "korvessa-ui/components/shared/quick-skipper/use-jumper";
import { GroupedTable } from "korvessa-ui/components/shared/tables/grouped/table";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import type { TableEntry } from "korvessa-ui/composers/redux-table/actions";
import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import ListToolbar from "korvessa-ui/containers/shared/lists/toolbar";
import { compose } from "korvessa-ui/util/compose/composer";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILTER_TARGETS } from "korvessa-utilities/constants/filter-targets";

type Profile = RecordIn<"people-profiles">;

type Props = WidgetViewProps &
  JumperState &
  Pick<TableEntry, "searchBy" | "sortBy"> &
  Pick<
    TableHandlers,
    "onSearch" | "onSearchByFields" | "onClearSearch" | "onSort" | "onQuickSkip" | "onLimit"
  > &
  Readonly<{
    profiles?: readonly Profile[];
    isLoading?: boolean | undefined;
    filterCount: number;
    totalCount: number;
    profileAttributes: readonly ListAttribute[];
    page?: Readonly<{ name?: string | undefined }> | undefined;
    isMobile?: boolean | undefined;
    PaginableManager: Manager<
      never,
      { scrollToLetter: (manager: never, target: Readonly<{ letter: string }>) => boolean }
    >;
  }>;

/** Letters help where there are many. */
const MANY = 60;

/** The people of an event: who looks for somebody finds them, who looks around scrolls. */
function AttendeesList(props: Props) {
  const { styleName, tagName, style, profiles = [], isLoading, page, isMobile, PaginableManager } = props;
  const { filterCount, totalCount, profileAttributes, sortBy, searchBy, quickSkipperEnabled } = props;
  const { onSearch, onSearchByFields, onClearSearch, onSort, onQuickSkip, onLimit } = props;
  const field = sortBy?.[0]?.field ?? "";
  const hasLetters = quickSkipperEnabled && filterCount > MANY;
  return (
    <ListFrame
      {...{ styleName, tagName, style }}
      className={["attendee", hasLetters && props.quickSkipperVisible && "with-jumper"]}
      title={isMobile ? undefined : page?.name}
      toolbar={
        <ListToolbar
          {...{ onSearch, onSearchByFields, onClearSearch, onSort, onQuickSkip, onLimit }}
          {...{ filterCount, totalCount, searchBy }}
          attributes={profileAttributes}
          collectionName={COLLECTIONS_NAMES.PEOPLE_PROFILES}
          filterTarget={FILTER_TARGETS.PEOPLE}
          defaultSorts={sortBy}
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
      {profiles.length === 0 && !isLoading ? (
        <EmptyList />
      ) : (
        <PaginableManager.List component={ListListing}>
          <GroupedTable
            items={profiles}
            Item={PersonListItem}
            getGroup={hasLetters ? (profile) => textOf(profile, field) : undefined}
            isLoading={isLoading}
            PaginableManager={PaginableManager}
          />
        </PaginableManager.List>
      )}
    </ListFrame>
  );
}

export default compose(styleNames(), withElementQueries())(AttendeesList);
