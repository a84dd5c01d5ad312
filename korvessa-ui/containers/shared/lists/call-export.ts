import { randomId } from "korvessa-platform/random";
import { job, show } from "korvessa-ui/actions/flashes";
import type { AppDispatch } from "korvessa-ui/store-state";
import { omitNullAndUndefinedValues } from "korvessa-utilities/common/objects";
import { textOf } from "korvessa-utilities/common/operation";
import type { EXPORT_TYPES } from "korvessa-utilities/constants/export";
import { FLASH_ALERT, FLASH_INFO } from "korvessa-utilities/constants/flashes";
import { call } from "korvessa-utilities/lib/ddp/call";

/** What is chosen in a list: single rows, or all but some. */
type Selection = Readonly<{ selected?: readonly string[]; excluded?: readonly string[] }>;

export type Export = Readonly<{
  dispatch: AppDispatch;
  exportType: keyof typeof EXPORT_TYPES;
  searchBy?: unknown;
  terms?: object;
  selectionMeta?: Selection | undefined;
  getSelectionMeta?: (() => Selection) | undefined;
  isPrivate?: boolean;
  parentId?: string;
  isChildTradeShow?: boolean;
}>;

const SPINNER = "fas fa-spinner fa-spin messageBox-loader";

/** Has the server write a table. A notice says so, until the result takes its place. */
export function callExport({
  dispatch,
  exportType,
  searchBy,
  terms,
  getSelectionMeta,
  selectionMeta = getSelectionMeta?.() ?? {},
  isPrivate,
  parentId,
  isChildTradeShow,
}: Export): void {
  const { selected, excluded } = selectionMeta;
  const notificationId = randomId();
  const waiting = "Your export is being generated now and will be available shortly.";
  dispatch(show(waiting, FLASH_INFO, notificationId, false, 0, SPINNER));
  const request = omitNullAndUndefinedValues({
    exportType,
    selected,
    excluded,
    searchBy,
    notificationId,
    terms: omitNullAndUndefinedValues({ ...terms, isPrivate, parentId, isChildTradeShow }),
  });
  call("dataExport/create", request, (error, jobId) => {
    if (error !== undefined) {
      const reason = textOf(error, "reason") ?? textOf(error, "message") ?? "";
      dispatch(show(`Error exporting data: ${reason}`, FLASH_ALERT, notificationId));
    } else dispatch(job(notificationId, String(jobId)));
  });
}
