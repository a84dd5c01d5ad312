/*
 * Draws profiles as tiles by handing them to a gallery widget together with a function that turns
 * one profile into a tile. The widget also gets the loaders of the paginable manager, the total
 * count and the layout, so the paging itself is not done here. Before any tile is drawn, loading
 * and an empty list are dealt with, in that order. Colours, sizes and shown fields pass through
 * unchanged to each person.
 */
import { Person } from "korvessa-ui/components/person/person";
import type { PhotoSize } from "korvessa-ui/components/person/person";
import { Delayed } from "korvessa-ui/components/shared/delayed";
import { GalleryWidget } from "korvessa-ui/components/shared/gallery-widget";
import type { SavedFilter } from "korvessa-ui/components/shared/list-helpers";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import {
  PEOPLE_GALLERY_DEFAULT_LAYOUT_TYPE,
  PEOPLE_GALLERY_ITEMS_PER_ROW,
} from "korvessa-utilities/constants/widgets";
import { createElement, useCallback } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type Profile = RecordIn<"people-profiles">;

type Props = Readonly<{
  styleName: StyleName;
  tagName?: string | undefined;
  profiles?: readonly Profile[] | undefined;
  /**
   * Passed on as the gallery's count, independently of how many profiles are in the array at the
   * moment.
   */
  profilesCount?: number | undefined;
  limit?: number | undefined;
  isLoading?: boolean | undefined;
  widgetConfigFilter?: SavedFilter | null | undefined;
  /** The fields that each tile shows. */
  displayAttributeKeys?: readonly string[] | undefined;
  layoutType?: string | undefined;
  photoSize?: PhotoSize | undefined;
  itemSize?: PhotoSize | undefined;
  itemsPerRow?: string | undefined;
  linkTarget?: string | undefined;
  emptyStateComponent?: ComponentType | undefined;
  /**
   * Just the two loaders are asked of the manager, so a caller may pass any object that has them.
   */
  PaginableManager: Pick<Manager, "LoaderTop" | "LoaderBottom">;
}>;

/**
 * Wrapped once, outside of the component. Wrapped during a render it would be a new component type
 * each time, and React would throw away the mounted tiles and build them again.
 */
const Gallery = withElementQueries()(GalleryWidget<Profile>);

/** People as tiles, a page of them at a time. */
export function PeopleGallery({
  styleName,
  tagName = "section",
  profiles = [],
  profilesCount,
  limit,
  isLoading,
  widgetConfigFilter,
  displayAttributeKeys,
  layoutType = PEOPLE_GALLERY_DEFAULT_LAYOUT_TYPE,
  photoSize,
  itemSize,
  itemsPerRow = PEOPLE_GALLERY_ITEMS_PER_ROW.FOUR,
  linkTarget,
  emptyStateComponent: Empty,
  PaginableManager,
}: Props) {
  // The function stays the same between renders as long as the listed values do. Whatever a tile
  // newly reads from the props has to join that list, or tiles keep being drawn with the old
  // value. A caller that passes a new styleName or a new array of keys at each render gets a new
  // function each time.
  const mapGalleryItem = useCallback(
    (profile: Profile) => (
      <div key={profile._id} {...styleName("galleryItem")}>
        <Person
          styleName={styleName}
          profile={profile}
          photoUrl={profile.photoUrl()}
          {...{ photoSize, itemSize, displayAttributeKeys, linkTarget }}
          className={`m-${layoutType}`}
          enableRibbons={false}
          skipLabelsSubscription
        />
      </div>
    ),
    [displayAttributeKeys, layoutType, photoSize, itemSize, styleName, linkTarget],
  );
  // Has to stand before the check for emptiness: profiles defaults to an empty array, so a list
  // still loading would otherwise show the empty state. Both returns come after useCallback,
  // because React needs the same hooks in every render.
  if (isLoading) return <Delayed />;
  if (profiles.length === 0) return Empty ? <Empty /> : null;
  // The tag is a string in a variable with a small first letter, which JSX would take for an
  // element literally called tagName.
  return createElement(
    tagName,
    styleName("section", "people-gallery-section"),
    <div {...styleName("container", "people-gallery-container")}>
      <Gallery
        items={profiles}
        count={profilesCount}
        systemPageType={TYPES.ATTENDEES}
        {...{
          styleName,
          limit,
          layoutType,
          itemsPerRow,
          widgetConfigFilter,
          mapGalleryItem,
          PaginableManager,
        }}
      />
    </div>,
  );
}
