/*
 * Lays out organisation profiles as tiles inside the widget's frame. GalleryWidget does the
 * arranging and paging from the layout settings and loaders handed to it, and calls back to
 * mapGalleryItem to turn a profile into a tile. The same styleName goes to the frame, the gallery
 * and the tiles.
 */
import { GalleryWidget } from "korvessa-ui/components/shared/gallery-widget";
import type { SavedFilter } from "korvessa-ui/components/shared/list-helpers";
import Organization from "korvessa-ui/components/widgets/organizations-gallery/organization";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { compose } from "korvessa-ui/util/compose/composer";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { useCallback } from "korvessa-vendor/react";

type Profile = RecordIn<"organizations-profiles">;

type Props = WidgetViewProps<"OrganizationsGallery"> &
  Readonly<{
    /**
     * Holds the profiles loaded so far, while profilesCount is passed separately as the count, so
     * the two may differ: 20 profiles may come with a count of 45. Missing profiles are treated as
     * an empty list.
     */
    profiles?: readonly Profile[] | undefined;
    profilesCount?: number | undefined;
    limit?: number | undefined;
    widgetConfigFilter?: SavedFilter | null | undefined;
    PaginableManager: Pick<Manager, "LoaderTop" | "LoaderBottom">;
  }>;

/** Organisations as tiles, a page of them at a time. */
export const OrganizationsGalleryWidget = compose(
  styleNames(),
  withElementQueries(),
)(function OrganizationsGalleryWidget({
  styleName,
  tagName,
  widgetConfig,
  profiles = [],
  profilesCount,
  limit,
  widgetConfigFilter,
  PaginableManager,
}: Props) {
  // Memoised on styleName, so the gallery gets the same function between renders until the styles
  // change. The key sits on the outer div, since that is the element React sees in the list.
  // photoUrl is a method of the record and has to be called here, as the tile expects a plain
  // string.
  const mapGalleryItem = useCallback(
    (profile: Profile) => (
      <div key={profile._id} {...styleName("galleryItem")}>
        <Organization
          name={profile.name}
          organizationId={profile.organizationId}
          photoUrl={profile.photoUrl()}
          styleName={styleName}
        />
      </div>
    ),
    [styleName],
  );
  return (
    <WidgetFrame styleName={styleName} tagName={tagName}>
      <GalleryWidget
        items={profiles}
        count={profilesCount}
        layoutType={widgetConfig.layoutType}
        itemsPerRow={widgetConfig.itemsPerRow}
        systemPageType={TYPES.ORGANIZATIONS}
        {...{ styleName, limit, widgetConfigFilter, mapGalleryItem, PaginableManager }}
      />
    </WidgetFrame>
  );
});
