/*
 * Shows a page's meetings as a paginated gallery and, where the page is that of a meeting, an
 * embedded document above it. Both parts are composed once, when the module loads, and the widget
 * hands its properties on: all of them to the gallery, three to the document.
 */
import { FileEmbedded } from "korvessa-ui/components/files/file-embedded";
import { MeetingGallery } from "korvessa-ui/components/meetings/gallery";
import { paginableConfigForMeetingsGallery } from "korvessa-ui/components/paginable/helpers";
import { PAGINABLE_MODE } from "korvessa-ui/composers/paginable/constants";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import type { Community } from "korvessa-ui/contexts/community";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { compose } from "korvessa-ui/util/compose/composer";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { pick } from "korvessa-vendor/lodash";
import type { ComponentProps } from "korvessa-vendor/react";

type Scanned = Readonly<Partial<Pick<TableHandlers, "onScan">>>;

/**
 * The shared configuration is spread first, so the mode and getFilterId given here win over
 * entries of the same name. Composed inside the widget, this would be a new component on each draw
 * and lose its state.
 */
const Gallery = compose(
  styleNames(),
  paginable({
    ...paginableConfigForMeetingsGallery,
    mode: PAGINABLE_MODE.FINITE,
    // Galleries with different configuration ids get different filter ids, also when they stand on
    // the same page.
    getFilterId: ({ widgetConfigId }: Pick<WidgetPlace, "widgetConfigId"> & Scanned) => widgetConfigId,
  }),
)(MeetingGallery);

/** The document of the page's meeting. */
const Document = meetingById()(FileEmbedded);

type Props = ComponentProps<typeof Gallery> &
  Pick<WidgetPlace, "page" | "routeParams"> &
  Readonly<{ community?: Community | undefined; personId?: string | null | undefined }>;

/** The meetings that belong to a page; on the page of a meeting its document stands above them. */
export const MeetingsGalleryWidget = (props: Props) => (
  <>
    {props.page?.systemPageType === TYPES.MEETING_DETAILS && (
      <Document {...pick(props, ["community", "personId", "routeParams"])} />
    )}
    <Gallery {...props} />
  </>
);
