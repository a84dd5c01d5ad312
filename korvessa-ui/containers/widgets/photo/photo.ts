/*
 * Looks up the images named in the widget's configuration and hands them to the photo view as a
 * list. The lookup is set to watch widgetConfig, the one prop that it reads.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import PhotoWidget from "korvessa-ui/components/widgets/photo/photo";
import type { ImageRecord } from "korvessa-ui/containers/widgets/helpers/image-data";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Needed = Readonly<{ widgetConfig?: WidgetConfigOf<"Photo"> | undefined }>;

/** The pictures that the page has brought, in the order of the configuration. */
const withPhotos = composeWhileDrawn(
  ({ widgetConfig }: Needed, onData: OnData<Readonly<{ images: readonly ImageRecord[] }>>) => {
    const images = getCollection(COLLECTIONS_NAMES.IMAGES);
    // The Set drops repeated ids and keeps the first place of each, so b, a, b gives b, a. Without
    // a configuration it is empty and the list is too. An id that findOne does not find becomes an
    // empty array, which flatMap removes without leaving a gap.
    onData(null, { images: [...new Set(widgetConfig?.imageIds)].flatMap((id) => images.findOne(id) ?? []) });
  },
  { propsToWatch: ["widgetConfig"] },
  { composerName: "photosTrackerMapper" },
);

export default compose(widget("Photo"), withPhotos)(PhotoWidget);
