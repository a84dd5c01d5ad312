/*
 * Holds the orders for devices in a collection and hands out those that were created after a given
 * time. The method needs no login, but it is skipped in a community without the offline feature.
 */
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { enableByOfflineFeature } from "korvessa-api/api/offline/methods/bulk-fetchers/mixins/enable-by-offline";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { MIGRATIONS_METHOD } from "korvessa-utilities/lib/offline/database/migration-sync-manager";

/** What all devices are to do with their documents; of one community or account, or without one everywhere. */
export type Migration = Readonly<{
  _id: string;
  action: string;
  createdAt: Date;
  communityId?: string | null;
  accountId?: string | null;
}>;

/**
 * The method below both selects and sorts by this field.
 */
export const migrations = new DocumentCollection<Migration>(COLLECTIONS_NAMES.OFFLINE_MIGRATIONS, {
  indexes: { value: [["createdAt"]] },
});

const argument = schema({
  createdAt: Date,
  communityId: { ...Id, optional: true },
  accountId: { ...Id, optional: true },
});

/** The orders since a time, the oldest first. */
export const getLatestMigrations = new ValidatedMethod<DocumentOf<typeof argument>, Migration[] | undefined>({
  name: MIGRATIONS_METHOD,
  schema: argument,
  isRead: true,
  authorizable: { loggedInOnly: false },
  mixins: [enableByOfflineFeature, scoped],
  run({ createdAt }) {
    const { communityId, accountId, isSimulation } = this;
    if (isSimulation) return undefined;
    // An order with a community is for that one alone. One with only an account is for all
    // communities of the account, hence the null beside it: without that, orders for a sister
    // community would come along. One with neither is for everybody.
    const here = [{ communityId }, { accountId, communityId: null }, { communityId: null, accountId: null }];
    // Strictly later, so a device that sends the time of the last order it has does not get that
    // one again.
    return migrations.find({ createdAt: { $gt: createdAt }, $or: here }, { sort: { createdAt: 1 } }).fetch();
  },
});
