/*
 * Shows an organisation's logo and name, followed by buttons to ask for a meeting, request
 * information or manage it. The profile comes from withOrganization, while the route parameters
 * are passed on to the control for meetings. On mobile the buttons are left out and the logo and
 * name remain.
 */
import { OrganizationLogo } from "korvessa-ui/components/organization/organization-logo";
import { ManageOrganizationButton } from "korvessa-ui/components/shared/controls/organization-manage-controls";
import { RequestInformationButton } from "korvessa-ui/components/shared/controls/organization-request-info-controls";
import { WantToMeetControl } from "korvessa-ui/components/shared/controls/want-to-meet-control";
import type { SubjectHeaderProps } from "korvessa-ui/components/widgets/page-header/subject-headers";
import { withOrganization } from "korvessa-ui/containers/helpers/organizations";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";

type Props = SubjectHeaderProps &
  Readonly<{ organizationProfile?: RecordIn<"organizations-profiles"> | undefined }>;

/** The page's organisation: its name and picture, and what a member can ask of it. */
function OrganizationHeader({ organizationProfile, styleName, isMobile, routeParams }: Props) {
  // The profile is optional, so without this check reading the name would throw while there is
  // none.
  if (!organizationProfile) return null;
  const { name } = organizationProfile;
  return (
    <>
      <div {...styleName("aside")}>
        <OrganizationLogo {...styleName("image", "m-logo")} profile={organizationProfile} />
      </div>
      <div {...styleName("main")}>
        <h1 {...styleName("title")}>{name}</h1>
      </div>
      {!isMobile && (
        <div {...styleName("buttons")}>
          <WantToMeetControl type="ORGANIZATION" styleName={styleName} routeParams={routeParams} />
          <RequestInformationButton styleName={styleName} className="m-secondary" excludeButtonIcon />
          <ManageOrganizationButton styleName={styleName} />
        </div>
      )}
    </>
  );
}

/**
 * The name given as profilePropName must match the prop that OrganizationHeader reads; if the two
 * drift apart, the header finds no profile and draws nothing.
 */
export default withOrganization({ profilePropName: "organizationProfile", shouldBlock: false })()(
  OrganizationHeader,
);
