import { loggerSetup, SCOPE_FIELDS } from "korvessa-utilities/common/logger";
import type { LoggerSetup } from "korvessa-utilities/common/logger";
import { pick } from "korvessa-vendor/lodash";

/** The application shell's way to the logger: called when the user is known and whenever the scope is set. */
export const monitoringClientSetup = (known: LoggerSetup): void =>
  loggerSetup(pick(known, [...SCOPE_FIELDS, "profile"]));
