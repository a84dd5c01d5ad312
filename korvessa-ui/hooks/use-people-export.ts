import { blankTerms } from "korvessa-ui/containers/helpers/list-terms";
import { callExport } from "korvessa-ui/containers/shared/lists/call-export";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import type { AppDispatch } from "korvessa-ui/store-state";
import { EXPORT_TYPES } from "korvessa-utilities/constants/export";
import { useDispatch } from "korvessa-vendor/react-redux";

type List = Readonly<{ searchBy?: unknown; sortBy?: unknown; withinSearchBy?: unknown }>;

/** What the toolbar of a list of people needs to export those that the list shows, where the community allows it. */
export function usePeopleExport({ searchBy, sortBy, withinSearchBy }: List) {
  const dispatch: AppDispatch = useDispatch();
  const isAllowed = Boolean(useCommunity()?.isAppExportAllowed);
  return {
    exportTypes: [EXPORT_TYPES.PEOPLE],
    isAppExportAllowed: isAllowed,
    showExportAllButton: isAllowed,
    handleExport: () =>
      callExport({
        dispatch,
        exportType: EXPORT_TYPES.PEOPLE.value,
        searchBy,
        terms: { ...blankTerms({ sortBy }), sortBy, withinSearchBy },
      }),
  };
}
