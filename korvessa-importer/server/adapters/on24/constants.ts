import { addressOf } from "korvessa-importer/server/adapters/common/address";

/** Where webinars are shown. */
export const ON24_BASE_URL = (): string => addressOf("on24Events");
