/*
 * Draws a link to the scanner page, or nothing if one of its conditions fails.
 */
import { ControlLink } from "korvessa-ui/components/shared/controls/control-link";
import type { ControlLooks } from "korvessa-ui/components/shared/controls/control-link";
import { organizationAware } from "korvessa-ui/components/shared/controls/organization";
import type { OrganizationData } from "korvessa-ui/components/shared/controls/organization";
import {
  isLeadRetrievalNotAvaiableForOrganization,
  isScannerAvailable,
} from "korvessa-utilities/common/scanner";
import { getUrl } from "korvessa-utilities/constants/system-pages";

type Props = Pick<ControlLooks, "styleName"> &
  Pick<OrganizationData, "community" | "profile" | "organizationProfile">;

/** Leads the staff of an organisation to the scanner for badges. */
export const ScanButton = organizationAware(function ScanButton({
  community,
  profile,
  organizationProfile,
  styleName,
}: Props) {
  // Staff membership is not checked here; a profile of any kind is enough, as long as a scanner is
  // available.
  if (!profile || !isScannerAvailable()) return null;
  // Asked of the community and the organisation together, and the profile of the latter may still
  // be undefined.
  if (isLeadRetrievalNotAvaiableForOrganization(community, organizationProfile)) return null;
  return (
    <ControlLink styleName={styleName} icon="fal fa-barcode-read" to={getUrl("SCANNER")}>
      Scan
    </ControlLink>
  );
});
