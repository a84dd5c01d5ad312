/*
 * Passes on a `read` flag or condition; a plain false sets no condition, so read records stay in.
 */
import { schema } from "korvessa-platform/schema/schema";
import { FlagOrCondition } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByReadBuilder = paramBuilder(schema({ read: FlagOrCondition }), ({ read }) =>
  read ? { read } : {},
);
