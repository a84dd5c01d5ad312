/*
 * Draws the bar above the leads, with the choice of list, the search field, the export and, except
 * on phones, the scan button. The chosen list and the search belong to the parent, which learns of
 * changes through the callbacks. The download alone is handled here, and it depends on the
 * connection.
 */
import { callExportActiveLeads } from "korvessa-ui/actions/active-lead";
import { show } from "korvessa-ui/actions/flashes";
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { SearchInput } from "korvessa-ui/components/messages/search";
import { ScanButton } from "korvessa-ui/components/shared/controls/organization-scan-controls";
import { FILTER_OPTIONS } from "korvessa-ui/components/widgets/organization-settings/leads/app/leads-table/utils";
import type { LeadsCounts } from "korvessa-ui/components/widgets/organization-settings/leads/app/leads-table/utils";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { useDeviceData } from "korvessa-ui/hooks/use-device-data";
import type { AppDispatch } from "korvessa-ui/store-state";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { useContext } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * The handlers take their types from SearchInput, so they follow when its props change.
 */
type Search = ComponentProps<typeof SearchInput>;

type Props = Readonly<{
  /**
   * One of the values in FILTER_OPTIONS. The unassigned leads have 0, so this must not be tested
   * for truth.
   */
  assignedToFilterValue: number;
  /**
   * Gets a number. A select gives text, so "2" is turned into 2 below; the lookups in utils
   * compare with === and would find no list for "2".
   */
  setAssignedToFilterValue: (value: number) => void;
  /**
   * Read through the counts key of an option: if assignedToMeCounts is 3, the second option says
   * "My leads (3)".
   */
  counts: LeadsCounts;
  onSearchChange: Search["onChange"];
  /**
   * Lets the parent act on single keys, such as Enter to search without waiting.
   */
  onSearchKeyDown?: Search["onKeyDown"];
  onSearchClear: Search["onClear"];
  organizationId: string;
  communityId: string;
  dispatch: AppDispatch;
  styleName: StyleName;
}>;

/** Chooses the list, searches in it, and exports all. */
export function LeadsTableHeader({
  assignedToFilterValue,
  setAssignedToFilterValue,
  counts,
  onSearchChange,
  onSearchKeyDown,
  onSearchClear,
  organizationId,
  communityId,
  dispatch,
  styleName,
}: Props) {
  const isConnected = useContext(OfflineContext);
  const { isMobile } = useDeviceData({ name: "LeadsTableHeader" });
  // Neither the chosen list nor the search narrows the export, which gets just the organisation
  // and the community.
  const download = (): void => {
    // Without a connection no export is requested, and a warning says why.
    if (isConnected) callExportActiveLeads({ dispatch, organizationId, communityId });
    else dispatch(show("Download is not available when offline.", FLASH_WARNING));
  };
  return (
    <div {...styleName("leadsCardsTableHeader")}>
      <label className="leads-select">
        <strong>SHOWING:</strong>
        <select
          className="input select"
          value={assignedToFilterValue}
          onChange={({ target }) => setAssignedToFilterValue(Number(target.value))}
        >
          {Object.values(FILTER_OPTIONS).map(({ title, value, counts: key }) => (
            <option key={value} value={value}>
              {title} ({counts[key]})
            </option>
          ))}
        </select>
      </label>
      <div className="leads-search-and-export-container">
        <SearchInput
          {...styleName("search", "searchBox")}
          placeholder="Search..."
          onClear={onSearchClear}
          onChange={onSearchChange}
          onKeyDown={onSearchKeyDown}
        />
        <span {...styleName("verticalSeparator")} />
        <Button
          {...styleName("button", "m-small m-outline")}
          type="button"
          isAppButton
          label="EXPORT ALL LEADS"
          onClick={download}
        />
        {/* Phones have it in their header. */}
        {!isMobile && <ScanButton overrideOrganizationId={organizationId} styleName={styleName} />}
      </div>
    </div>
  );
}
