import FeatureLeft from "korvessa-collections/obj-factories/widget-configs/blueprints/feature-left";
import FeatureList from "korvessa-collections/obj-factories/widget-configs/blueprints/feature-list";
import FeatureRight from "korvessa-collections/obj-factories/widget-configs/blueprints/feature-right";
import IconList from "korvessa-collections/obj-factories/widget-configs/blueprints/icon-list";
import type { Factory } from "korvessa-vendor/factory";

/** The ready-made groups of widgets that administrators drop onto a page. */
export const Blueprints: Readonly<Record<string, Factory>> = {
  FeatureLeft,
  FeatureRight,
  FeatureList,
  IconList,
};
