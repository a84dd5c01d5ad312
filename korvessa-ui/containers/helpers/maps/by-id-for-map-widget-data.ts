import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Needed = Readonly<{
  selectedMapId?: string | null | undefined;
  mapId?: string | null | undefined;
  disableMapControls?: boolean | undefined;
}>;

/** Brings a map: the one that the reader has selected, else the page's. Without either the server chooses one. */
export const mapByIdForMapWidgetData = byIdData({
  collection: COLLECTIONS_NAMES.MAPS,
  propName: "map",
  publicationName: "maps/maps#byIdForMapWidget",
  idPropFilter: ({ selectedMapId, mapId }: Needed) => selectedMapId || mapId,
  propsToWatch: ["selectedMapId", "mapId"],
  getDefaultTerms: ({ disableMapControls }: Needed) => ({ shouldPublishMapsForSelect: !disableMapControls }),
  shouldBlock: true,
  shouldRequireId: false,
});
