import { methodUpdate } from "korvessa-schema/types/helpers";

/** With `recipientsIds` among the changes, a private meeting has these participants from then on. */
const update = methodUpdate();

export default update;
