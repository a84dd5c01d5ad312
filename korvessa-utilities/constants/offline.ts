import { table } from "./table";

export const SKIP_TYPE = "SKIPPED";
/** The community lacks the feature for which the data is fetched. */
export const NO_FEATURE_TYPE = "NO_FEATURE";
export const FETCH_NOTHING_TYPE = NO_FEATURE_TYPE;
export const MISSING_SCOPE_TYPE = "MISSING_SCOPE";

export const OFFLINE_MIGRATIONS_ACTIONS = table({ CLEAR: "clear" });

/** The answer of a fetch that brings nothing, and why. */
export const createSkipResult = <Extra extends object = object>(
  skipType: string = SKIP_TYPE,
  extra?: Extra,
): Extra & { skipType: string } => Object.assign({}, extra, { skipType });
