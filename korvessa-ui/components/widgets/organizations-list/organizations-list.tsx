/*
 * Fits organisation profiles into the shared Directory, which supplies the surroundings of the
 * list and hands its child a getGroup function for the table. The fixed props follow the spread,
 * so they win over whatever the caller passes under the same names. The quick skipper needs to be
 * enabled and is still turned off when the table is grouped by type.
 */
import { isGroupedByType, OrganizationsTable } from "korvessa-ui/components/organizations/profiles/table";
import { Directory } from "korvessa-ui/components/shared/lists/directory";
import type { DirectoryProps } from "korvessa-ui/components/shared/lists/directory";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILTER_TARGETS } from "korvessa-utilities/constants/filter-targets";

/**
 * Missing profiles count as none, so isEmpty is then true; isLoading travels separately to both
 * the directory and the table.
 */
type Props = WidgetViewProps<"OrganizationsList"> &
  DirectoryProps &
  Readonly<{ profiles?: readonly RecordIn<"organizations-profiles">[] }>;

/**
 * Kept outside the component so that the table receives the same function on every render.
 */
const always = (): boolean => true;

/** The organisations of an event. */
const OrganizationsList = ({ profiles = [], ...props }: Props) => (
  <Directory
    {...props}
    className="flexlist-organizations"
    collectionName={COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES}
    filterTarget={FILTER_TARGETS.ORGANIZATIONS}
    isEmpty={profiles.length === 0}
    quickSkipperEnabled={props.quickSkipperEnabled && !isGroupedByType(props.widgetConfig)}
  >
    {(getGroup) => (
      <OrganizationsTable
        profiles={profiles}
        getGroup={getGroup}
        isLoading={props.isLoading}
        shouldShowDescription={always}
        widgetConfig={props.widgetConfig}
        PaginableManager={props.PaginableManager}
      />
    )}
  </Directory>
);

export default compose(styleNames(), withElementQueries())(OrganizationsList);
