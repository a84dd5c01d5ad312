/*
 * Draws one organisation as a tile that is a link as a whole, leading to the ORGANIZATION_DETAILS
 * page for its organizationId. The picture has an empty alt because the name stands in the heading
 * beneath it, and a screen reader would otherwise announce it twice.
 */
import { OrganizationImage } from "korvessa-ui/components/organization/organization-image";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { getUrl } from "korvessa-utilities/constants/system-pages";

type Props = Readonly<{
  name?: string | undefined;
  organizationId?: string | undefined;
  photoUrl?: string | undefined;
  styleName: StyleName;
}>;

/** An organisation as a tile, which leads to its page. */
const Organization = ({ name, organizationId, photoUrl, styleName }: Props) => (
  <AppLink {...styleName("itemLink")} to={getUrl("ORGANIZATION_DETAILS", { organizationId })}>
    <div {...styleName("itemImage")}>
      <OrganizationImage photoUrl={photoUrl} alt="" />
    </div>
    <div {...styleName("itemDetails")}>
      <h3 {...styleName("itemName")}>{name}</h3>
    </div>
  </AppLink>
);

export default Organization;
