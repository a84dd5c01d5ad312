/*
 * Lists the people's profiles it is given, in a searchable directory. Directory receives the
 * list's props and hands back getGroup through its child function; the grouped table then draws
 * one PersonListItem for a profile, under the paging of the PaginableManager from the props.
 */
import { PersonListItem } from "korvessa-ui/components/people/person-list-item";
import { Directory } from "korvessa-ui/components/shared/lists/directory";
import type { DirectoryProps } from "korvessa-ui/components/shared/lists/directory";
import { ListListing } from "korvessa-ui/components/shared/lists/listing";
import { GroupedTable } from "korvessa-ui/components/shared/tables/grouped/table";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { usePeopleExport } from "korvessa-ui/hooks/use-people-export";
import { compose } from "korvessa-ui/util/compose/composer";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILTER_TARGETS } from "korvessa-utilities/constants/filter-targets";

/**
 * The component takes profiles out and spreads the rest into Directory before its own settings.
 * The export, class name, collection, filter target and emptiness set here therefore win over
 * props of the same name.
 */
type Props = DirectoryProps &
  Readonly<{
    /**
     * Left out, this becomes an empty list, so Directory is told isEmpty even while isLoading is
     * still true.
     */
    profiles?: readonly RecordIn<"people-profiles">[];
    /** Among whom the list searches. */
    withinSearchBy?: readonly SearchTerm[];
  }>;

/** The people of an event. */
const AttendeesList = ({ profiles = [], ...props }: Props) => (
  <Directory
    {...props}
    exports={usePeopleExport(props)}
    className="flexlist-people"
    collectionName={COLLECTIONS_NAMES.PEOPLE_PROFILES}
    filterTarget={FILTER_TARGETS.PEOPLE}
    isEmpty={profiles.length === 0}
  >
    {(getGroup) => (
      <props.PaginableManager.List component={ListListing}>
        <GroupedTable
          items={profiles}
          Item={PersonListItem}
          getGroup={getGroup}
          isLoading={props.isLoading}
          PaginableManager={props.PaginableManager}
        />
      </props.PaginableManager.List>
    )}
  </Directory>
);

export default compose(styleNames(), withElementQueries())(AttendeesList);
