/*
 * Chains two composers around the pop-up's view: the second takes `feature` from its properties
 * and adds `related`, so it must come after the lookup by id. The helper works on lists and
 * answers by id, hence the list of one and the pick by `feature._id`. Without a feature, `related`
 * is undefined and the view is still given an answer.
 */
import { PlaceLinks as PlaceLinksView } from "korvessa-ui/components/maps/place-links";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { mapFeatureByIdForLocationPopupData } from "korvessa-ui/containers/helpers/maps/by-id-for-location-popup-data";
import { getMapsFeaturesRelated } from "korvessa-ui/containers/helpers/maps/helpers";
import type { RelatedToFeature } from "korvessa-ui/containers/helpers/maps/helpers";
import { compose } from "korvessa-ui/util/compose/composer";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";

type Needed = Readonly<{ feature?: RecordIn<"maps-features"> | undefined }>;

/** Brings an open pop-up what is at its place. */
export const PlaceLinks = compose(
  mapFeatureByIdForLocationPopupData(),
  composeWhileDrawn(
    ({ feature }: Needed, onData: OnData<Readonly<{ related: RelatedToFeature | undefined }>>) =>
      onData(null, { related: feature && getMapsFeaturesRelated([feature])[feature._id] }),
    { propsToWatch: ["feature"] },
    { composerName: "relatedToPlace" },
  ),
)(PlaceLinksView);
