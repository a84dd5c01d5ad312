/*
 * Renders the row of links from a page to the places where administrators work on it: the
 * dashboard, the template and the content. The addresses come from one call to getAdminUrls, and a
 * link whose address is falsy is left out. The header passes page, routeParams, styleName and
 * isKorvessaAdmin but no community, which has to come from the communityAware wrapper at the end.
 */
import type { Collections } from "korvessa-platform/collection/registry";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { communityAware } from "korvessa-ui/composers/community-aware";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { Community } from "korvessa-ui/contexts/community";
import { ADMIN_BAR_SIZE, SizesContext } from "korvessa-ui/contexts/sizes";
import type { RouteParams } from "korvessa-ui/router/routes";
import { getAdminUrls } from "korvessa-utilities/common/url/admin-url";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { useContext } from "korvessa-vendor/react";

type Props = Readonly<{
  community: Community;
  page?: Collections["pages"]["record"] | undefined;
  routeParams?: RouteParams | undefined;
  styleName: StyleName;
  isKorvessaAdmin: boolean;
}>;

/** Leads administrators to where they edit the page. Some communities leave their system pages to the platform's. */
function AdminControls({ community, page, routeParams, styleName, isKorvessaAdmin }: Props) {
  const { getSizeRefById } = useContext(SizesContext);
  if (!page) return null;
  // routeParams is spread in so that the key is absent, not present as undefined, when there are
  // none.
  const urls = getAdminUrls({ community, page, ...(routeParams && { routeParams }) });
  // For a page without a systemPageType the first test settles it. With one, an administrator of
  // the community needs the feature, while a Korvessa administrator does not: without both, this
  // is false, so is the address below, and two links remain.
  const mayEditTemplate =
    !page.systemPageType ||
    isKorvessaAdmin ||
    community.isSomeFeatureEnabled(COMMUNITY_FEATURES.EDIT_SYSTEM_PAGES);
  const links = [
    { label: "Dashboard", icon: "far fa-tachometer", to: urls.communityUrl },
    { label: "Edit template", icon: "far fa-pencil-ruler", to: mayEditTemplate && urls.editTemplateUrl },
    { label: "Edit content", icon: "far fa-pencil-alt", to: urls.editContentUrl },
  ];
  return (
    <nav {...styleName("adminControls")} aria-label="Administration" ref={getSizeRefById?.(ADMIN_BAR_SIZE)}>
      {links.map(
        ({ label, icon, to }) =>
          to && (
            <AppLink key={label} to={to} className="adminControls_action m-xxsmall m-inline-icon m-outline">
              <Icon name={icon} /> <span>{label}</span>
            </AppLink>
          ),
      )}
    </nav>
  );
}

export default communityAware({ callerName: "AdminControlsContainer" })(AdminControls);
