import { methodUpdate } from "korvessa-schema/types/helpers";

/** The changes are `person`, `profile` and `user`; the method takes from them what a member may change. */
const update = methodUpdate();

export default update;
