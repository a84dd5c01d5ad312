/*
 * Makes a widget of the shared attributes group, which gets the community and its style names here
 * and brings no attributes of its own.
 */
import { communityAware } from "korvessa-ui/composers/community-aware";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { AttributesGroup } from "korvessa-ui/containers/attributes-group/attributes-group";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";

export default compose(
  widget("AttributesGroup"),
  communityAware({ callerName: "AttributesGroup" }),
  styleNames(),
)(AttributesGroup);
