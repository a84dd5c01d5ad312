/*
 * Chooses the buttons for an organisation by the type of page. The settings and leads pages get a
 * scan button alone, the details page gets the buttons for visitors plus a menu for those who may
 * manage it, and other pages get nothing.
 */
import { ManageOrganizationButton } from "korvessa-ui/components/shared/controls/organization-manage-controls";
import { RequestInformationButton } from "korvessa-ui/components/shared/controls/organization-request-info-controls";
import { ScanButton } from "korvessa-ui/components/shared/controls/organization-scan-controls";
import { WantToMeetControl } from "korvessa-ui/components/shared/controls/want-to-meet-control";
import { ModalOverlayMenu } from "korvessa-ui/components/shared/modal-overlay-menu";
import { ENTRY, mayManageOrganization } from "korvessa-ui/components/widgets/mobile-header/controls/controls";
import type { ControlsProps } from "korvessa-ui/components/widgets/mobile-header/controls/controls";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { textOf } from "korvessa-utilities/common/operation";
import type { ReactNode } from "korvessa-vendor/react";

type Props = ControlsProps & Readonly<{ profile?: CurrentProfile | undefined }>;

/** What can be done on the pages of an organisation. */
export function OrganizationControls({ systemPageType, profile, routeParams, styleName }: Props): ReactNode {
  // The id in the route comes first. The profile's staffOrganizationId steps in when the route has
  // none, so a scan on the leads page without an id is booked under the reader's own organisation.
  if (systemPageType === "ORGANIZATION_SETTINGS" || systemPageType === "ORGANIZATION_LEADS")
    return (
      <ScanButton
        styleName={styleName}
        // The pages of the reader's own organisation do not name it.
        overrideOrganizationId={routeParams?.["organizationId"] ?? textOf(profile, "staffOrganizationId")}
      />
    );
  if (systemPageType !== "ORGANIZATION_DETAILS") return null;
  // The whole menu hangs on the right to manage, since its one entry is the manage button. Other
  // readers would otherwise get a menu with nothing in it.
  return (
    <>
      <WantToMeetControl
        type="ORGANIZATION"
        styleName={styleName}
        routeParams={routeParams}
        excludeButtonIcon
      />
      <RequestInformationButton styleName={styleName} className="m-secondary" excludeButtonIcon />
      {mayManageOrganization(profile, routeParams?.["organizationId"]) && (
        <ModalOverlayMenu>
          <ManageOrganizationButton styleName={styleName} {...ENTRY} />
        </ModalOverlayMenu>
      )}
    </>
  );
}
