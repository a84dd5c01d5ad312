import { getCollection } from "korvessa-platform/collection/registry";
import type { Collections } from "korvessa-platform/collection/registry";
import PhotoWidget from "korvessa-ui/components/widgets/photo/photo";
import type { ImageRecord } from "korvessa-ui/containers/widgets/helpers/image-data";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { compose } from "korvessa-ui/util/compose/composer";
import { memberOf, textsIn } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Needed = Readonly<{ widgetConfig?: Collections["widgetConfigs"]["record"] | undefined }>;

/** The pictures that the page has brought, in the order of the configuration. */
const withPhotos = composeWhileDrawn(
  ({ widgetConfig }: Needed, onData: OnData<Readonly<{ images: readonly ImageRecord[] }>>) => {
    const images = getCollection(COLLECTIONS_NAMES.IMAGES);
    const ids = textsIn(memberOf(widgetConfig, "imageIds"));
    onData(null, { images: [...new Set(ids)].flatMap((id) => images.findOne(id) ?? []) });
  },
  { propsToWatch: ["widgetConfig"] },
  { composerName: "photosTrackerMapper" },
);

export default compose(widget("Photo"), withPhotos)(PhotoWidget);
