import { schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { escapeRegExp } from "korvessa-vendor/lodash";

/** Or people with this text, as typed, in their first or last name. */
export default ({ optional = false } = {}) =>
  paramBuilder(schema({ name: { type: String, optional } }), ({ name }) => {
    if (!name) return {};
    const contains = { $regex: escapeRegExp(name), $options: "i" };
    return { $or: [{ firstName: contains }, { lastName: contains }] };
  });
