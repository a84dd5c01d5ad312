/*
 * Draws the events as a paginated list, with a loader above and below. The paginating parts come
 * ready-made in PaginableManager; this component tells them what to render. It picks one item
 * component for the whole list and hands it to each Item together with the event, the reader's id
 * and the styles.
 */
import { ListListing } from "korvessa-ui/components/shared/lists/listing";
import { ButtonLoader } from "korvessa-ui/components/shared/tables/grouped/button-loader";
import { getRowId } from "korvessa-ui/components/shared/tables/grouped/helpers";
import { Loader } from "korvessa-ui/components/shared/tables/grouped/loader";
import { EventPickerBannerItem } from "korvessa-ui/components/widgets/event-picker/event-picker-banner-item";
import { EventPickerListItem } from "korvessa-ui/components/widgets/event-picker/event-picker-list-item";
import type { EventItemProps } from "korvessa-ui/components/widgets/event-picker/event-picker-list-item";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import { VIEW_TYPE } from "korvessa-utilities/constants/event-picker";

type Props = Pick<EventItemProps, "userId" | "styleName"> &
  Readonly<{
    communities: readonly EventItemProps["community"][];
    viewType?: string | undefined;
    isLoading?: boolean | undefined;
    /**
     * Only the four parts used here are asked for, so a caller need not have a whole Manager.
     */
    PaginableManager: Pick<Manager, "Item" | "List" | "LoaderTop" | "LoaderBottom">;
  }>;

/** Events as rows or as banners. */
function EventPickerTable({ communities, viewType, isLoading, PaginableManager, userId, styleName }: Props) {
  const { List, Item, LoaderTop, LoaderBottom } = PaginableManager;
  // Anything but the banner type gives rows, an unset viewType included. Both components take
  // EventItemProps, which is why the single Item below serves either.
  const component = viewType === VIEW_TYPE.BANNER.value ? EventPickerBannerItem : EventPickerListItem;
  // The community's _id is both React's key and the name given to Item, while the id comes from
  // getRowId. The loaders stand outside the ul, which holds just the events.
  return (
    <List component={ListListing}>
      <LoaderTop key="loader-top" component={ButtonLoader} loading={isLoading} />
      <ul {...styleName("list")}>
        {communities.map((community) => (
          <Item<EventItemProps>
            key={community._id}
            name={community._id}
            id={getRowId(community)}
            loaderComponent={Loader}
            {...{ component, community, userId, styleName }}
          />
        ))}
      </ul>
      <LoaderBottom key="loader-bottom" component={ButtonLoader} loading={isLoading} />
    </List>
  );
}

/**
 * Has no styleNames wrapper: styleName is passed down by EventPicker.
 */
export default withElementQueries()(EventPickerTable);
