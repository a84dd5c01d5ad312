/*
 * Starts an export of leads by handing callExport the lead type and the booth's community and
 * organization; the caller gets no result to wait for.
 */
import { callExport } from "korvessa-ui/containers/shared/lists/call-export";
import type { AppDispatch } from "korvessa-ui/store-state";
import { EXPORT_TYPES } from "korvessa-utilities/constants/export";

type Booth = Readonly<{ dispatch: AppDispatch; communityId: string; organizationId: string }>;

/** Exports whom an exhibitor's staff has scanned, without the staff. */
export const callExportActiveLeads = ({ dispatch, communityId, organizationId }: Booth): void =>
  callExport({
    dispatch,
    exportType: EXPORT_TYPES.LEADS.value,
    terms: { communityId, organizationId, noStaff: true },
  });
