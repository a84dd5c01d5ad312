import { doubtOwner } from "korvessa-platform/accounts/owner";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { PASSWORD_RESET_TOKENS, USERS } = COLLECTIONS_NAMES;

/**
 * Nobody knows of a password whether the owner of the address has chosen it, but where it came by a link from a mail. Such
 * users stay as they are, until somebody makes them administrators.
 */
export const doubtOldPasswords: Migration = {
  number: 16,
  name: "ask administrators to come by a mail",
  run: async (store) => {
    const proven = new Set<unknown>();
    await eachInBatches(store, PASSWORD_RESET_TOKENS, { usedAt: { $ne: null } }, ({ userId }) => {
      proven.add(userId);
    });
    const unasked = {
      "services.password": { $ne: null },
      "services.doubt": null,
      isSupervisor: { $ne: true },
    };
    await eachInBatches(store, USERS, unasked, ({ _id }) => {
      if (!proven.has(_id)) doubtOwner(_id, "slight");
    });
  },
};
