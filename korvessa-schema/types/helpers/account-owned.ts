/*
 * Calls ownedBy once for "accountId" and shares the resulting schema.
 */
import { ownedBy } from "./owned-by";

const accountOwned = ownedBy("accountId");

export default accountOwned;
