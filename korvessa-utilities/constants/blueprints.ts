import { table } from "./table";

/** Ready-made groups of widgets; each text is also the name of the factory that builds the group. */
const BLUEPRINTS = table({
  FEATURE_LEFT: "FeatureLeft",
  FEATURE_RIGHT: "FeatureRight",
  FEATURE_LIST: "FeatureList",
  ICON_LIST: "IconList",
});
export default BLUEPRINTS;
