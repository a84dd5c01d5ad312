/*
 * Turns a choice made in a list into a selector. The scope and the chosen ids become conditions,
 * and the search entries in the same terms narrow the result further, so that "all" means all that
 * the search shows.
 */
import { ValidationError } from "korvessa-platform/errors";
import { Id, schema } from "korvessa-platform/schema/schema";
import { SELECTABLE_MODES } from "korvessa-utilities/constants/selectable";
import { Flag, OptionalId } from "korvessa-utilities/lib/query-builder/fields";
import { combineParamBuilders, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { searchByFieldBuilder } from "./search-by-field-builder";

const { PARTIAL, TOTAL } = SELECTABLE_MODES;
const ids = { type: Array, optional: true, defaultValue: [] } as const;

/** Which records of a list somebody has chosen: the listed ones, or all but those that are left out. */
export const findBySelectionSchema = () =>
  schema({
    mode: { type: String, allowedValues: [PARTIAL, TOTAL], optional: true, defaultValue: PARTIAL },
    accountId: OptionalId,
    communityId: OptionalId,
    userId: OptionalId,
    isPrivate: Flag,
    parentId: { type: String, optional: true },
    selected: ids,
    "selected.$": Id,
    excluded: ids,
    "excluded.$": Id,
  });

/**
 * In total mode, `excluded: ["a"]` gives `_id: { $nin: ["a"] }`; in partial mode a missing
 * `selected` gives `{ $in: [] }`, which matches nothing. With both scopes given, the account wins.
 */
export const findBySelectionBuilder = () =>
  combineParamBuilders(
    paramBuilder(
      findBySelectionSchema(),
      ({ mode, selected = [], excluded = [], accountId, communityId, isPrivate, parentId }) => {
        // Without this check, total mode with nothing excluded would match records of all
        // accounts.
        if (!accountId && !communityId) throw new ValidationError([], "Find by selection without scope.");
        return {
          ...(accountId ? { accountId } : { communityId }),
          _id: mode === TOTAL ? { $nin: excluded } : { $in: selected },
          ...(typeof isPrivate === "boolean" && { isPrivate }),
          ...(parentId && { parentId }),
        };
      },
    ),
    searchByFieldBuilder,
  );
