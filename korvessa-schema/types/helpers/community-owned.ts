/*
 * Calls ownedBy once for "communityId" and shares the resulting schema.
 */
import { ownedBy } from "./owned-by";

const communityOwned = ownedBy("communityId");

export default communityOwned;
