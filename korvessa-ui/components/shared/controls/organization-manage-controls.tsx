/*
 * Draws the "Manage" link if two checks pass: first the organisation in the route must suit the
 * viewer, then PermissionGate must grant reading under the ORGANIZATION_EDIT target. The same
 * route id and administrator flag also decide where the link leads.
 */
import { ControlLink } from "korvessa-ui/components/shared/controls/control-link";
import type { ControlLooks } from "korvessa-ui/components/shared/controls/control-link";
import { viewerAware } from "korvessa-ui/components/shared/controls/recipient";
import type { ViewerData } from "korvessa-ui/components/shared/controls/recipient";
import { useRouteParams } from "korvessa-ui/hooks/use-route-params";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { PermissionGate } from "korvessa-utilities/ui/permission-gate";

type Props = ControlLooks & Pick<ViewerData, "community" | "profile">;

/** Leads the staff of an organisation to its settings, and administrators to those of the page's organisation. */
export const ManageOrganizationButton = viewerAware(function ManageOrganizationButton({
  community,
  profile,
  className,
  excludeButtonStyles,
  ...looks
}: Props) {
  const member = memberProfile(profile);
  // Either flag is enough, and without a member profile the value is undefined and counts as no.
  const isAdministrator = member?.membership?.isAdmin || member?.membership?.isKorvessaAdmin;
  // Without an id in the route the next check is passed and the gate alone decides. With the id
  // "tern", an administrator is led to the settings address followed by "/tern", staff of "tern"
  // to the plain address, and others get nothing.
  const { organizationId } = useRouteParams();
  // On the page of another booth exhibitors would come to their own.
  if (organizationId && !isAdministrator && !member?.isOrganizationStaff(organizationId)) return null;
  const settings = getUrl("ORGANIZATION_SETTINGS");
  return (
    <PermissionGate
      communityId={community._id}
      source={profile}
      action={CRUD.READ}
      target={TARGET_ROLES.ORGANIZATION_EDIT}
      group={GROUPS.PAGES}
    >
      <ControlLink
        {...looks}
        className={excludeButtonStyles ? className : undefined}
        excludeButtonStyles={excludeButtonStyles}
        icon="fal fa-cog"
        to={isAdministrator && organizationId ? `${settings}/${organizationId}` : settings}
      >
        Manage
      </ControlLink>
    </PermissionGate>
  );
});
