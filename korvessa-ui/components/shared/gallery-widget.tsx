/*
 * Draws a gallery in one of two ways, depending on the limit in the saved filter. Without such a
 * limit it shows all the items it was given and a pagination bar below them. With one it cuts the
 * items to that number and, if there are more altogether, links to the search page with the same
 * filter in its address.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { toTableTerms } from "korvessa-ui/components/shared/list-helpers";
import type { SavedFilter } from "korvessa-ui/components/shared/list-helpers";
import { PaginationButtonBar } from "korvessa-ui/components/shared/tables/grouped/pagination-button-bar";
import { ENABLE_GO_BACK_PARAM } from "korvessa-ui/components/widgets/helpers";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { getSearchUrl } from "korvessa-utilities/constants/system-pages";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import type { ReactNode } from "korvessa-vendor/react";

type Props<Item> = Readonly<{
  items: readonly Item[];
  /** How many there are altogether. */
  count?: number | undefined;
  /**
   * Goes to the pagination bar alone; the cut of a glimpse comes from `widgetConfigFilter`.
   */
  limit?: number | undefined;
  layoutType?: string | undefined;
  itemsPerRow?: string | number | undefined;
  /** With a limit the widget is a glimpse of a list that has a page of its own. */
  widgetConfigFilter?: SavedFilter | null | undefined;
  systemPageType: SystemPageType;
  /**
   * Its elements need keys of their own, as they are put into a list directly.
   */
  mapGalleryItem: (item: Item) => ReactNode;
  PaginableManager: Pick<Manager, "LoaderTop" | "LoaderBottom">;
  styleName: StyleName;
}>;

/** The body of a gallery: its items, and how to see the others. */
export function GalleryWidget<Item>({
  items,
  count = 0,
  limit,
  layoutType,
  itemsPerRow,
  widgetConfigFilter,
  systemPageType,
  mapGalleryItem,
  PaginableManager,
  styleName,
}: Props<Item>) {
  // No filter and a filter without a limit both give 0, the full gallery.
  const glimpse = widgetConfigFilter?.limit ?? 0;
  // With a limit of 6 and a `count` of 20, six items and the link appear; with a `count` of 6
  // there is neither link nor pagination.
  const shown = glimpse > 0 ? items.slice(0, glimpse) : items;
  return (
    <>
      <div {...styleName("gallery", itemsPerRow && `m-${itemsPerRow}`, layoutType && `m-${layoutType}`)}>
        {shown.map(mapGalleryItem)}
      </div>
      {glimpse === 0 && (
        <PaginationButtonBar count={count} limit={limit} PaginableManager={PaginableManager} />
      )}
      {glimpse > 0 && widgetConfigFilter && count > glimpse && (
        <AppLink
          {...styleName("viewMore", "m-outline m-small")}
          to={`${getSearchUrl(systemPageType, toTableTerms(widgetConfigFilter))}&${ENABLE_GO_BACK_PARAM}`}
        >
          View more
        </AppLink>
      )}
    </>
  );
}
