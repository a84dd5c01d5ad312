import {
  beginDateOf,
  readItems,
  type Service,
} from "korvessa-importer/server/adapters/cadmium/common/cadmium-paginated-requests";
import type { Fields } from "korvessa-platform/ejson";

/** All items of a service in one answer; a trial asks for the first few, however old. */
export const requestData = (
  apiKey: string,
  method: Service,
  isTest: boolean,
  afterDate: Date | string | undefined,
): Promise<Fields[]> =>
  readItems({
    headers: { "Content-Type": "application/json" },
    qs: {
      APIKey: apiKey,
      Method: method,
      ...(isTest ? { Between: "0-4" } : { BeginDate: beginDateOf(afterDate) }),
    },
  });
