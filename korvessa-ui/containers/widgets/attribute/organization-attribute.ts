/*
 * Shows an attribute of an organization. The organization is brought first, then its profile, and
 * the value is read from the profile rather than the organization itself.
 */
import { Attribute } from "korvessa-ui/components/widgets/attribute/attribute";
import { withOrganization } from "korvessa-ui/containers/helpers/organizations";
import { forOrganizationData } from "korvessa-ui/containers/helpers/organizations/profiles";
import { withAttribute } from "korvessa-ui/containers/widgets/attribute/with-attribute";
import { compose } from "korvessa-ui/util/compose/composer";

const OrganizationAttributeData = withAttribute({
  owner: compose(withOrganization()(), forOrganizationData()),
  attributeOwnerProp: "profile",
})(Attribute);

export default OrganizationAttributeData;
