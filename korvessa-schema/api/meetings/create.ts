import { methodCreate } from "korvessa-schema/types/helpers";

/** A new private meeting. The first of `recipientsIds` in its document is the person who is asked to meet. */
const create = methodCreate();

export default create;
