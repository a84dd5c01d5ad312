import { addressOf } from "korvessa-importer/server/adapters/common/address";

/** The root of the service. */
export const URL = (): string => `${addressOf("mapYourShow")}/mysRest/v2`;

export const userIdPrefix = "user";
export const speakerIdPrefix = "speaker";
