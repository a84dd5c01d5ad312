import { contentKey } from "korvessa-utilities/common/cache/content-key";

/** The channel on which the clients of a community hear of changes. */
export const CHANGES_NAMESPACE = (namespace: string): string => `changes::${namespace}`;

/** The publication through which clients follow it. */
export const CHANGES_METHOD_NAME = "changes";

/** Equal names and arguments give equal keys, in whatever order the fields stand. */
export const cacheKey = (methodName: string, argument: unknown): string =>
  `${methodName}:${contentKey(argument)}`;
