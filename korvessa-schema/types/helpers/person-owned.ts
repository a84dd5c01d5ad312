/*
 * Makes schemas that hold a `personId`, required unless the factory is given `true`.
 */
import { ownedBy } from "./owned-by";

const personOwned = ownedBy("personId");

export default personOwned;
