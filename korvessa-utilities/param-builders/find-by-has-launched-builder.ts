/*
 * Narrows to launched records when `hasLaunched` is true; false sets no condition rather than
 * asking for unlaunched ones.
 */
import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByHasLaunchedBuilder = paramBuilder(schema({ hasLaunched: Flag }), ({ hasLaunched }) =>
  hasLaunched ? { hasLaunched } : {},
);
