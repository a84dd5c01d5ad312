/*
 * Puts the picture before the text, with 30px between them and 30px below the picture.
 */
import {
  feature,
  pictureColumn,
  textColumn,
} from "korvessa-collections/obj-factories/widget-configs/blueprints/features";
import BLUEPRINTS from "korvessa-utilities/constants/blueprints";

const FeatureLeft = feature(BLUEPRINTS.FEATURE_LEFT, "Feature (Left)", [
  pictureColumn("30px", "0", "30px"),
  textColumn("0"),
]);

export default FeatureLeft;
