/*
 * Lists the events a reader can go to from this one, under a toolbar for searching, sorting and
 * skipping. Communities, loading state and handlers come in as props: the handlers and counts go
 * on to the toolbar, the filtered events to the table. The table draws the rows or banners and the
 * loaders, so it is also what shows while the first events are on their way.
 */
import { EmptyList } from "korvessa-ui/components/shared/lists/empty";
import { ListFrame } from "korvessa-ui/components/shared/lists/list-frame";
import type { JumperState } from "korvessa-ui/components/shared/quick-skipper/use-jumper";
import type { DirectoryProps } from "korvessa-ui/components/shared/lists/directory";
import EventPickerTable from "korvessa-ui/components/widgets/event-picker/table";
import EventPickerToolbar from "korvessa-ui/components/widgets/event-picker/toolbar";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { withExtraAttributes } from "korvessa-ui/containers/shared/lists/extra-attributes";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pick } from "korvessa-vendor/lodash";

/**
 * widgetConfig is dropped from the directory's props because the widget's own type for it, with
 * viewType and showSwitch, has to hold.
 */
type Props = WidgetViewProps<"EventPicker"> &
  Omit<DirectoryProps, "widgetConfig" | "profileAttributes" | keyof JumperState> &
  Readonly<{
    /**
     * Taken as an empty list when missing.
     */
    communities?: readonly RecordIn<"communities">[];
    communityId?: string | undefined;
    userId?: string | null | undefined;
    isUpcoming: boolean;
  }>;

/**
 * Made once, outside the component, so that the toolbar gets the same value at each render.
 */
const ATTRIBUTES = withExtraAttributes([], COLLECTIONS_NAMES.COMMUNITIES);

/** The other events of the organisers, to go to. */
function EventPicker({ communities = [], communityId, isUpcoming, ...props }: Props) {
  const { styleName, tagName, style, widgetConfig, isLoading, page, isMobile } = props;
  // Leaves out the event the reader is in and communities that are not events. If the current one
  // is all that came, the list counts as empty.
  const others = communities.filter((community) => community._id !== communityId && community.isEvent());
  // EmptyList waits for isLoading to end; before that, no events only means none yet, and the
  // table with its loaders is shown. The title is left out on mobile. showSwitch is compared with
  // false so that a widget without the setting has the switch.
  return (
    <ListFrame
      {...{ styleName, tagName, style }}
      className="event-picker attendee no-picker no-attributes"
      title={isMobile ? undefined : page?.name}
      toolbar={
        <EventPickerToolbar
          {...pick(props, ["onSearch", "onSearchByFields", "onClearSearch", "onSort", "onQuickSkip"])}
          {...pick(props, ["onLimit", "filterCount", "totalCount", "searchBy"])}
          isUpcoming={isUpcoming}
          attributes={ATTRIBUTES}
          defaultSorts={props.sortBy}
          widgetConfig={{ _id: widgetConfig._id, showSwitch: widgetConfig.showSwitch !== false }}
        />
      }
    >
      {others.length === 0 && !isLoading ? (
        <EmptyList />
      ) : (
        <EventPickerTable
          communities={others}
          viewType={widgetConfig.viewType}
          isLoading={isLoading}
          userId={props.userId}
          styleName={styleName}
          PaginableManager={props.PaginableManager}
        />
      )}
    </ListFrame>
  );
}

export default compose(styleNames(), withElementQueries())(EventPicker);
