import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings a place on a map while its pop-up is open. */
export const mapFeatureByIdForLocationPopupData = byIdData({
  collection: COLLECTIONS_NAMES.MAPS_FEATURES,
  propName: "feature",
  publicationName: "maps/features#byIdForLocationPopup",
  idPropName: "featureId",
  propsToWatch: ["featureId", "popupOpen"],
  shouldBlock: true,
  shouldRun: ({ popupOpen }: Readonly<{ popupOpen?: boolean }>) => Boolean(popupOpen),
});
