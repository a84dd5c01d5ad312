import { doubtOwner } from "korvessa-platform/accounts/owner";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { PASSWORD_RESET_TOKENS, USERS } = COLLECTIONS_NAMES;

/**
 * Nobody knows of a password whether the owner of the address has chosen it, but where it came by a link from a mail, which
 * goes to the first address alone. Such users stay as they are, until somebody makes them administrators.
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
      $or: [{ "services.password": { $ne: null } }, { "emails.1": { $exists: true } }],
      "services.doubts": null,
      isSupervisor: { $ne: true },
    };
    await eachInBatches(store, USERS, unasked, ({ _id, emails }) => {
      const addresses = Array.isArray(emails)
        ? emails.flatMap((email) => textOf(email, "address") ?? [])
        : [];
      if (addresses.length > 1 || !proven.has(_id))
        for (const address of addresses) doubtOwner(_id, address, "slight");
    });
  },
};
