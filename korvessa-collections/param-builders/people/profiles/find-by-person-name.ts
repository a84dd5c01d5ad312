import { schema } from "korvessa-platform/schema/schema";
import { LONG_TEXT_LIMIT } from "korvessa-utilities/constants/meetings";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Or people with this text in their first or last name. */
export default ({ optional = false } = {}) =>
  paramBuilder(schema({ name: { type: String, optional, max: LONG_TEXT_LIMIT } }), ({ name }) => {
    if (!name) return {};
    const contains = { $contains: name };
    return { $or: [{ firstName: contains }, { lastName: contains }] };
  });
