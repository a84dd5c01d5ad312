/*
 * Shows an attribute of a person. The person is brought first and then the profile, which is the
 * record that holds the attribute's value.
 */
import { Attribute } from "korvessa-ui/components/widgets/attribute/attribute";
import { byIdData } from "korvessa-ui/containers/helpers/people";
import { forPersonData } from "korvessa-ui/containers/helpers/profiles";
import { withAttribute } from "korvessa-ui/containers/widgets/attribute/with-attribute";
import { compose } from "korvessa-ui/util/compose/composer";

const PersonAttributeData = withAttribute({
  owner: compose(byIdData(), forPersonData()),
  attributeOwnerProp: "profile",
})(Attribute);

export default PersonAttributeData;
