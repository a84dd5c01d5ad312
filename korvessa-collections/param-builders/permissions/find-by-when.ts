import { schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Rules with this condition; without any when the terms name none. */
export default paramBuilder(schema({ when: { type: String, optional: true } }), ({ when = null }) => ({
  when,
}));
