/*
 * Makes a small admin menu in memory: a group and the links under it, whose addresses come from
 * `getAdminUrls`. A link without an address is still returned, marked by `isVisible`, so the
 * caller has to filter.
 */
import NavLink from "korvessa-collections/models/nav-link";
import type { Community } from "korvessa-ui/contexts/community";
import type { RouteParams } from "korvessa-ui/router/routes";
import { getAdminUrls } from "korvessa-utilities/common/url/admin-url";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";

type ShownPage = Readonly<{ _id?: string; systemPageType?: SystemPageType | null | undefined }>;
type AdminLink = NavLink & Readonly<{ isVisible: boolean }>;

const GROUP_ID = "admin-nav-link-group";
const PAGE_ICON = "nav-icon far";

/** A link that nobody stores. One that leads nowhere is not to be shown. */
function link(fields: Readonly<{ _id: string; name: string; icon: string }>, customUrl?: string): AdminLink {
  // The group is told by its id alone. It gets no `parentId`, while the other links name it as
  // their parent.
  const isParent = fields._id === GROUP_ID;
  const navLink = new NavLink({
    ...fields,
    ...(!isParent && { parentId: GROUP_ID }),
    isParent,
    route: { customUrl },
    showOnMobile: true,
    openInNewTab: false,
  });
  // The group has no address but stays visible. If `editTemplateUrl` is undefined, `TEMPLATE` gets
  // `isVisible: false`. The flag is set on the model itself, which thus remains a `NavLink`.
  return Object.assign(navLink, { isVisible: isParent || Boolean(customUrl) });
}

/** The links by which administrators go from a page to where they edit it. */
export function adminNavLinksData(
  community: Community,
  page: ShownPage | undefined,
  routeParams: RouteParams | undefined,
) {
  const { communityUrl, editTemplateUrl, editContentUrl } = getAdminUrls({
    community,
    ...(routeParams && { routeParams }),
    ...(page && { page }),
  });
  // The order of these keys is the order in the menu, since `withNavLinksData` takes the values as
  // they stand.
  return {
    ADMIN_GROUP: link({ _id: GROUP_ID, name: "Admin", icon: "far fa-users-cog" }),
    DASHBOARD: link({ _id: "admin-nav-link-dashboard", name: "Dashboard", icon: PAGE_ICON }, communityUrl),
    TEMPLATE: link(
      { _id: "admin-nav-link-template", name: "Edit Template", icon: PAGE_ICON },
      editTemplateUrl,
    ),
    CONTENT: link({ _id: "admin-nav-link-content", name: "Edit Content", icon: PAGE_ICON }, editContentUrl),
  };
}
