import { identifiable, methodUpdate } from "korvessa-schema/types/helpers";

/**
 * With `recipientsIds` among the changes, a private meeting has these participants from then on. A missing id passes:
 * the method has an error of its own for it.
 */
const update = methodUpdate(undefined, identifiable("_id", { optional: true }));

export default update;
