/*
 * Puts the text before the picture; each column adds 30px on its left side.
 */
import {
  feature,
  pictureColumn,
  textColumn,
} from "korvessa-collections/obj-factories/widget-configs/blueprints/features";
import BLUEPRINTS from "korvessa-utilities/constants/blueprints";

const FeatureRight = feature(BLUEPRINTS.FEATURE_RIGHT, "Feature (Right)", [
  textColumn("30px"),
  pictureColumn("0", "30px", "0"),
]);

export default FeatureRight;
