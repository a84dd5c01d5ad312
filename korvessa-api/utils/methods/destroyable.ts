/*
 * Builds a mixin that removes documents from one or more collections. The options settle once
 * which schema the argument must meet; each call then reads its scope from the invocation, turns
 * the argument into terms, and hands both to the removal operation of each collection in turn.
 * Later steps run after the last collection.
 */
import type { Fields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { isAdministrator } from "korvessa-api/utils/access/standing";
import { requireOrThrowNotFoundError } from "korvessa-api/utils/publications/scope/helpers/connection/strategies/helpers";
import { Id, type Schema, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { callOperation, memberOf } from "korvessa-utilities/common/operation";
import { omitNullAndUndefinedValues } from "korvessa-utilities/common/objects";
import { filtersCommonSchema } from "korvessa-utilities/common/schema/filters";
import { REMOVE_FILTER_TYPES } from "korvessa-utilities/constants/filter-targets";
import type { ValueOf } from "korvessa-utilities/constants/table";
import { findBySelectionSchema } from "korvessa-utilities/param-builders/find-by-selection";
import { get, pick } from "korvessa-vendor/lodash";
import { collectionOf, type NamedCollection } from "./collection-of";
import { step } from "./step";
import { checkedBy } from "./validated-method";

type FilterType = ValueOf<typeof REMOVE_FILTER_TYPES>;

type DestroyableOptions = Readonly<{
  /** How the argument says what is removed. */
  filterType?: FilterType;
  /** The value of the call's context within which it is removed. */
  scopeTo?: string;
  /** Marks the documents as removed and leaves the rest to a job. */
  defer?: boolean;
  deferDateAttribute?: string;
  /** Names of arguments that are stored with the mark. */
  extraDeferAttributes?: readonly string[];
  extraSchema?: Schema<object>;
  skipJob?: boolean;
  /**
   * The operation called on each collection, with the filter type, terms, scope and options.
   */
  collectionMethod?: string;
}>;

/**
 * Functions, so that only the schema of the chosen filter type is built.
 */
const TERMS: Readonly<Record<FilterType, () => Schema<object>>> = {
  [REMOVE_FILTER_TYPES.IDS]: () => schema({ ids: { type: Array, optional: true }, "ids.$": Id }),
  [REMOVE_FILTER_TYPES.ID]: () => schema({ id: { ...Id, optional: true } }),
  [REMOVE_FILTER_TYPES.SELECTION]: () => findBySelectionSchema().extend(filtersCommonSchema()),
};

const SELECTION_TERMS = [
  "mode",
  "selected",
  "excluded",
  "ids",
  "searchBy",
  "isPrivate",
  "parentId",
  "communityId",
  "userId",
];

/**
 * Anything but a list counts as empty too, so a missing `ids` is treated like `[]`.
 */
const isEmptyList = (value: unknown): boolean => !Array.isArray(value) || value.length === 0;

/** Nothing when the argument names nothing: a query without ids could find everything. */
function termsOf(filterType: FilterType, argument: Readonly<Fields>): Fields | undefined {
  if (filterType === REMOVE_FILTER_TYPES.IDS)
    return isEmptyList(argument["ids"]) ? undefined : { ...argument };
  if (filterType === REMOVE_FILTER_TYPES.ID) return argument["id"] ? { ...argument } : undefined;
  // A selection keeps only the listed terms. An absent or empty `selected` falls back to `ids`:
  // with `ids: ["a"]` alone, `selected` becomes `["a"]`.
  const terms = omitNullAndUndefinedValues(pick(argument, SELECTION_TERMS));
  return { ...terms, selected: isEmptyList(terms["selected"]) ? terms["ids"] : terms["selected"] };
}

/** Documents that all events of an account share are removed with it; that is for administrators. */
const includesAccount = (
  { isSimulation, personId, communityId }: MethodInvocation,
  asked: unknown,
): boolean => asked === true && (isSimulation || isAdministrator(personId, communityId));

/** Removes what the argument names from the caller's community. It brings the method's schema with it. */
const destroyable = (
  collections: NamedCollection | readonly (NamedCollection | readonly NamedCollection[])[],
  {
    filterType = REMOVE_FILTER_TYPES.IDS,
    scopeTo = "communityId",
    defer = false,
    deferDateAttribute,
    extraDeferAttributes = [],
    extraSchema = schema({}),
    skipJob = false,
    collectionMethod = "removeManyBy",
  }: DestroyableOptions = {},
): MethodMixin => {
  const described = schema({ includingAccount: { type: Boolean, optional: true } })
    .extend(scopedSchema)
    .extend(extraSchema)
    .extend(TERMS[filterType]());
  const remove = step((call, argument, next) => {
    // Taken from the call and not from the argument; by default it is the call's `communityId`.
    const scopeValue: unknown = get(call, scopeTo);
    // A simulation without a scope stops quietly, before later steps; outside a simulation the
    // next line refuses the call.
    if (call.isSimulation && !scopeValue) return;
    requireOrThrowNotFoundError(scopeValue, "There is no scope within which to remove", { scopeTo });
    const includingAccount = includesAccount(call, argument["includingAccount"]);
    const found = termsOf(filterType, { ...argument, accountId: call.accountId, includingAccount });
    // The call's additional terms come last, so they win over terms of the same name from the
    // argument.
    const terms = found && { ...found, ...call.additionalTerms };
    // Takes a single collection, a list, or a list with groups in it: `[a, [b, c]]` is handled as
    // a, b, c. Without terms the loop does nothing.
    for (const named of terms ? [collections].flat(2) : []) {
      const collection = collectionOf(named);
      if (typeof memberOf(collection, "removeManyBy") !== "function")
        throw new MethodError("error", "collection must implement removable mixin", {
          collection: collection._name,
        });
      // The scope goes in as a condition of its own, apart from the terms that the client has a
      // say in.
      callOperation(
        collection,
        collectionMethod,
        filterType,
        terms,
        { [scopeTo]: scopeValue },
        {
          defer,
          ...(deferDateAttribute !== undefined && { deferDateAttribute }),
          deferWithValues: pick(argument, extraDeferAttributes),
          includingAccount,
          skipJob,
        },
      );
    }
    // Also reached when nothing was named for removal. What later steps return is not passed on.
    next?.(argument);
  });
  // `validate` stands after the spread, so this schema replaces any validation that the wrapped
  // options bring.
  return (options) => ({
    ...remove(options),
    validate: checkedBy(described, { isCleaned: true, removeEmptyStrings: false }),
  });
};

export default destroyable;
