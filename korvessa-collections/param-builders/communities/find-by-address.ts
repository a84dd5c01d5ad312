import { isFieldPath } from "korvessa-utilities/common/schema/conditions";
import { omit } from "korvessa-vendor/lodash";
import { type ParamBuilder, always } from "korvessa-utilities/lib/query-builder/query-builder";

const isPlain = (value: unknown): boolean => ["string", "number", "boolean"].includes(typeof value);

/**
 * Finds the community of a host by its `domain` or its `slug`; any other field will do as well. Terms that name no
 * field are refused: the first community that comes is nobody's.
 */
export const findByAddress: ParamBuilder<{ domain?: string | undefined; slug?: string | undefined }> = (
  terms,
) => {
  const wanted = Object.entries(omit(terms, "reroute", "excludeDisabled")).filter(
    ([, value]) => value !== undefined,
  );
  const isSafe = wanted.length > 0 && wanted.every(([field, value]) => isFieldPath(field) && isPlain(value));
  return isSafe && always(Object.fromEntries(wanted));
};
