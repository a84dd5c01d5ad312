/*
 * Stacks three features in one inner group, which is the single column of the outer widget.
 * `FeatureLeft` appears twice, yet each build makes new documents with their own ids. The type and
 * the names belong to the outer group.
 */
import FeatureLeft from "korvessa-collections/obj-factories/widget-configs/blueprints/feature-left";
import FeatureRight from "korvessa-collections/obj-factories/widget-configs/blueprints/feature-right";
import { groupOf } from "korvessa-collections/obj-factories/widget-configs/defaults/group/group";
import BLUEPRINTS from "korvessa-utilities/constants/blueprints";
import WIDGETS from "korvessa-utilities/constants/widgets";

/** Features below each other, with their pictures on alternating sides. */
const FeatureList = groupOf(groupOf(FeatureLeft, FeatureRight, FeatureLeft))
  .attr("widgetType", WIDGETS.GROUP_COLUMNS)
  .attr("widgetName", "Feature List")
  .attr("fromBlueprint", BLUEPRINTS.FEATURE_LIST);

export default FeatureList;
