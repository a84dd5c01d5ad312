import { addressOf } from "korvessa-importer/server/adapters/common/address";

/** The root of the service. */
export const PROTECH_URL = (): string => `${addressOf("protech")}/api`;
