import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** The exhibitors' own meetings of a trade show; unless they are asked for, only meetings without the flag. */
export const findByIsChildTradeShowBuilder = paramBuilder(
  schema({ isChildTradeShow: Flag }),
  ({ isChildTradeShow }) => ({ isChildTradeShow: isChildTradeShow || null }),
);
