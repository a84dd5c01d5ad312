import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { pageBuilder } from "korvessa-utilities/param-builders/page-builder";

export const defaultSortOptions = [{ field: "order", order: SORT_ORDER.ASCENDING }];

/** As the requester has arranged their list. */
export const optionsForFind = pageBuilder(defaultSortOptions);
