/*
 * Feeds the contact view its widget config, a flag that makes the map draggable off mobile, and
 * the record of the venue's picture. The picture is looked up by the id in the config, and a
 * subscription for it starts only when the collection lacks the record.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import ContactView from "korvessa-ui/components/widgets/contact/contact";
import { withDeviceData } from "korvessa-ui/composers/with-device-data/with-device-data";
import type { ImageRecord } from "korvessa-ui/containers/widgets/helpers/image-data";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = Readonly<{ widgetConfig?: WidgetConfigOf<"Contact"> | undefined }>;
type Added = Readonly<{ venueImage: ImageRecord | undefined }>;

/** Brings the picture of the venue. The widget does not wait for it. */
const withVenueImage = composeWithTracker(
  ({ widgetConfig }: Needed, onData: OnData<Added>) => {
    // Without a config onData is not called, so this step has nothing to hand on yet.
    if (!widgetConfig) return;
    const id = widgetConfig.venueImageId;
    const venueImage = id ? getCollection(COLLECTIONS_NAMES.IMAGES).findOne(id) : undefined;
    // An id without a record starts the subscription, but what ready() answers is not looked at.
    // onData follows either way, so the view gets undefined for the picture until a later run
    // finds it.
    if (id && !venueImage) subscribe("imageById", { id }).ready();
    onData(null, { venueImage });
  },
  { propsToWatch: ["widgetConfig"] },
  { composerName: "venueImageTrackerMapper" },
);

/** A finger that moves the page would move the map instead. */
const withMapSettings = adds("withMapSettings", ({ isMobile }: Readonly<{ isMobile: boolean }>) => ({
  mapDraggable: !isMobile,
}));

/** Where the event takes place. */
export default compose(
  widget("Contact"),
  withDeviceData({ name: "ContactWidgetData" }),
  withMapSettings,
  withVenueImage,
)(ContactView);
