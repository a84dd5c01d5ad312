import { addressOf } from "korvessa-importer/server/adapters/common/address";

/** The root of the service, without a slash at its end. */
export const splashApiHost = (): string => addressOf("splashthat");
export const splashTokenUrl = (): string => addressOf("splashthatToken");
