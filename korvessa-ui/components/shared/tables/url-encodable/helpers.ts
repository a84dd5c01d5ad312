import { stringToObject } from "korvessa-utilities/common/url/query-string-helper";
import { table } from "korvessa-utilities/constants/table";

/** Names under which lists keep their state in the address. */
export const QUERY_PARAMS = table({ scroll: "scroll" });

/** The named parameters of the page's address, as far as it has them. */
export const getQueryStringObject = (
  routing: Parameters<typeof stringToObject>[0],
  names: readonly string[],
) => stringToObject(routing, names);

/** Whether the address says where the reader of a list was: that of the page, unless another one is given. */
export const hasKeptPlace = (routing?: Parameters<typeof stringToObject>[0]): boolean =>
  Boolean(getQueryStringObject(routing ?? window.location.hash, [QUERY_PARAMS.scroll])[QUERY_PARAMS.scroll]);
