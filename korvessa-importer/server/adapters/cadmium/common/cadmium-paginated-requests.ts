import {
  API_ADDRESS,
  type services,
} from "korvessa-importer/server/adapters/cadmium/api-wrappers/api-constants";
import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { fetchJson, recordsAt, sleep } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { feedLog } from "korvessa-importer/server/adapters/common/feed-log";
import type { FetchOptions } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { readByOffset } from "korvessa-importer/server/adapters/common/read-by-offset";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import moment from "korvessa-utilities/common/dates";
import type { ValueOf } from "korvessa-utilities/constants/table";

export type Service = ValueOf<typeof services>;

const PAGE_SIZE = 400;
const TRIAL_SIZE = 20;
/** In milliseconds, between two pages. */
const PAUSE = 600;

const log = feedLog("cadmium-datafeed");

/** The service takes a time by its own clock, without a zone. That may be hours behind ours, so a day more is asked for. */
export const beginDateOf = (afterDate: Date | string | undefined): string | undefined =>
  afterDate && moment(afterDate).subtract(1, "day").format("YYYY-MM-DDTHH:mm:ss");

/** The items that the service answers. For none it may say null. */
export async function readItems(options: Omit<FetchOptions, "url">): Promise<Fields[]> {
  const items = await fetchJson({ ...options, url: addressOf("cadmium", API_ADDRESS) });
  if (items !== null && !Array.isArray(items))
    throw new ImporterError("Unreadable Answer", "Cadmium has answered without a list");
  return recordsAt({ items }, "items");
}

/** All items of a service, page by page. */
export async function paginatedRequest(
  apiKey: string,
  isTest: boolean,
  afterDate: Date | string | undefined,
  method: Service,
): Promise<Fields[]> {
  const size = isTest ? TRIAL_SIZE : PAGE_SIZE;
  return readByOffset({
    async read(offset) {
      if (offset > 0) await sleep(PAUSE);
      const qs = {
        apiKey,
        method,
        Between: `${offset + 1}-${offset + size}`,
        BeginDate: beginDateOf(afterDate),
      };
      return readItems({ qs }).catch((error: unknown) => {
        log.error(`Error retrieving Cadmium ${method}`, error);
        throw error;
      });
    },
    size,
    isTest,
  });
}
