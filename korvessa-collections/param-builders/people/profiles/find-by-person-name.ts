import { schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Or people with this text in their first or last name. */
export default ({ optional = false } = {}) =>
  paramBuilder(schema({ name: { type: String, optional } }), ({ name }) => {
    if (!name) return {};
    const contains = { $contains: name };
    return { $or: [{ firstName: contains }, { lastName: contains }] };
  });
