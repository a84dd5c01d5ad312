/*
 * Finds the organisation first, so that it is there for the widget wrapper and the header banner
 * drawn inside it.
 */
import { OrganizationHeaderBannerWidget } from "korvessa-ui/components/widgets/organization-header-banner";
import { withOrganization } from "korvessa-ui/containers/helpers/organizations";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";

export default compose(
  withOrganization()(),
  widget("OrganizationHeaderBanner"),
)(OrganizationHeaderBannerWidget);
