import { addressOf } from "korvessa-importer/server/adapters/common/address";

/** Every call is posted there. */
export const URL = (): string => addressOf("yourmembership", "https://api.yourmembership.com");
export const VERSION = "2.30";

export const PEOPLE_LIMIT_PER_REQUEST = 500;
/** In milliseconds. */
export const REQUEST_DELAY = 300_000;
