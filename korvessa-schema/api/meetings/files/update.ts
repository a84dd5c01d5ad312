import { methodUpdate } from "korvessa-schema/types/helpers";

/** The method takes from the changes what may be changed. */
const update = methodUpdate();

export default update;
