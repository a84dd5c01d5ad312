import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Leaves private records out, also when the terms ask for them. */
export default paramBuilder(schema({ isPrivate: Flag }), () => ({ isPrivate: { $ne: true } }));
