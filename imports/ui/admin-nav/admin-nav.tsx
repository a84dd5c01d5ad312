/*
 * Draws the administrators' bar from the community, the page, the route and the profile. AdminNav
 * sets the layout and hands each part just the props that it uses. The parts draw nothing while
 * the data they need is missing, so the bar itself can appear before the community, page or
 * profile has arrived.
 */
import "imports/ui/admin-nav/admin-nav.css";
import type { ShownPage } from "imports/ui/page/document-head";
import { Image } from "korvessa-ui/components/image/image";
import { PersonImage } from "korvessa-ui/components/person/person-image";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { TalkNowActiveToggle } from "korvessa-ui/components/talk-now/active-toggle";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { withIsAdmin } from "korvessa-ui/composers/with-is-admin";
import type { Community } from "korvessa-ui/contexts/community";
import { ADMIN_BAR_SIZE, SizesContext } from "korvessa-ui/contexts/sizes";
import type { RouteParams } from "korvessa-ui/router/routes";
import { getAdminUrls } from "korvessa-utilities/common/url/admin-url";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { useContext } from "korvessa-vendor/react";

const LOGO = "/packages/korvessa-styles/images/korvessa-logo-sml.svg";

type Where = Readonly<{
  community?: Community | undefined;
  page?: ShownPage | undefined;
  routeParams: RouteParams;
}>;

/** The event may be shown at another host than its own, and there the administrator is signed in. */
export const CommunityPicker = ({ community }: Pick<Where, "community">) =>
  community ? (
    <h2>
      <AppLink to="/">{community.name}</AppLink>
    </h2>
  ) : null;

/** Where the present page is edited. Some communities leave their system pages to the platform's administrators. */
export const AdminActions = withIsAdmin(
  ({ community, page, routeParams, isKorvessaAdmin }: Where & Readonly<{ isKorvessaAdmin: boolean }>) => {
    // The addresses are made from both records, so if either is missing there are no links at all,
    // not even the dashboard.
    if (!community || !page) return null;
    const { communityUrl, editTemplateUrl, editContentUrl } = getAdminUrls({ community, routeParams, page });
    // One of the three conditions is enough. A system page seen by an administrator who is not a
    // Korvessa admin, in a community without the feature, loses the template link; the dashboard
    // and content links do not depend on this.
    const mayEditTemplate =
      !page.systemPageType ||
      isKorvessaAdmin ||
      community.isSomeFeatureEnabled(COMMUNITY_FEATURES.EDIT_SYSTEM_PAGES);
    // An entry that does not apply stays in the list as a falsy value, which the drawing below
    // skips. Labels must differ from each other, as they are also the keys of the list items.
    const actions = [
      { label: "Dashboard", icon: "far fa-tachometer", to: communityUrl },
      mayEditTemplate && { label: "Edit template", icon: "far fa-pencil-ruler", to: editTemplateUrl },
      editContentUrl && { label: "Edit content", icon: "far fa-pencil-alt", to: editContentUrl },
    ];
    return (
      <div className="admin-actions">
        <ul>
          {actions.map(
            (action) =>
              action && (
                <li key={action.label}>
                  <AppLink to={action.to}>
                    <i className={action.icon} aria-hidden /> {action.label}
                  </AppLink>
                </li>
              ),
          )}
        </ul>
      </div>
    );
  },
);

type Administrator = Readonly<{ profile?: CurrentProfile | undefined }>;

/**
 * The check for photoUrl narrows the profile to the kind that can give a picture. Any other
 * profile shows neither the greeting nor the toggle. An empty first name is replaced by "Admin".
 */
export const AdminUser = ({ profile }: Administrator) =>
  profile && "photoUrl" in profile ? (
    <>
      <div className="admin-user">
        <span className="admin-name">
          Welcome, <strong>{profile.firstName || "Admin"}</strong>
        </span>
        <span className="admin-avatar">
          <PersonImage photoUrl={profile.photoUrl()} alt="" />
        </span>
      </div>
      <TalkNowActiveToggle profile={profile} />
    </>
  ) : null;

/** The bar above an event's pages from which administrators reach the places where they are edited. */
export function AdminNav({ community, page, routeParams, profile }: Where & Administrator) {
  // The context may lack this function; the header then simply has no ref. Otherwise it gets the
  // ref that belongs to ADMIN_BAR_SIZE.
  const { getSizeRefById } = useContext(SizesContext);
  return (
    <header className="admin-nav" ref={getSizeRefById?.(ADMIN_BAR_SIZE)}>
      <div className="admin-organizations">
        <h1>
          <AppLink to="#">
            <Image src={LOGO} alt="Korvessa" />
          </AppLink>
        </h1>
        <CommunityPicker community={community} />
      </div>
      <AdminActions community={community} page={page} routeParams={routeParams} />
      <AdminUser profile={profile} />
    </header>
  );
}
