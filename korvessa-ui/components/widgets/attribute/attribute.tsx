import { Attribute as AttributeSection } from "korvessa-ui/components/attribute/attribute";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";

/** One attribute of the record that the page is about. */
export const Attribute = styleNames()(AttributeSection);

export default Attribute;
