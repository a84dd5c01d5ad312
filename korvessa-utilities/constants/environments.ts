/*
 * Reads the public setting `environment` once, when the module loads, and answers every check from
 * that value. If it is missing or unknown, all three checks are false.
 */
import { settings } from "korvessa-platform/settings";
import { table } from "./table";

export const ENVIRONMENTS = table({
  DEVELOPMENT: "development",
  STAGING: "staging",
  PRODUCTION: "production",
});

const environment = settings.public["environment"];

/** The public setting `environment`. */
export const getEnvironment = () => environment;
export const isProduction = (): boolean => environment === ENVIRONMENTS.PRODUCTION;
export const isStaging = (): boolean => environment === ENVIRONMENTS.STAGING;
export const isDevelopment = (): boolean => environment === ENVIRONMENTS.DEVELOPMENT;
