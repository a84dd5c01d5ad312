/*
 * Finds people who have several profiles in one account, by their e-mail addresses, and hands the
 * profile that was changed last to `syncData`. Users lead to people and people to profiles; the
 * addresses then come back along the same ids to group the profiles. These first reads fetch few
 * fields, and a whole profile is read when its turn comes.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { othersTurn } from "korvessa-platform/turns";
import { syncData } from "korvessa-collections/collections/mixins/synchronizable/sync-data";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { groupBy } from "korvessa-vendor/lodash";

/**
 * Brings the profiles of those up to date who take part in several of an account's events: the one that was changed
 * last has the say. Profiles that belong to one e-mail address are those of one human being.
 */
export async function forceUpdateProfilesMultipleEvents({
  accountId,
  minimumCountToSync = 2,
}: Readonly<{ accountId: string; minimumCountToSync?: number }>): Promise<void> {
  if (!accountId) throw new Error("It's required the accountId prop to update profiles.");
  const users = getCollection(COLLECTIONS_NAMES.USERS).find({ accountId }, { fields: { emails: 1 } });
  const addresses = new Map(
    users.map(({ _id, emails = [] }) => [_id, emails.flatMap(({ address }) => address || [])]),
  );
  const people = getCollection(COLLECTIONS_NAMES.PEOPLE).table.find({
    selector: { accountId, userId: { $in: [...addresses.keys()] } },
    fields: { userId: 1 },
  });
  const userIds = new Map(people.map(({ _id, userId }) => [_id, String(userId)]));
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  // Grouping keeps this order, so the newest profile comes first in its group.
  const found = profiles.table.find({
    selector: { personId: { $in: [...userIds.keys()] }, "membership.isKorvessaAdmin": { $ne: true } },
    sort: { updatedAt: -1 },
    fields: { personId: 1 },
  });

  const entries = found.flatMap(({ _id, personId }) =>
    (addresses.get(userIds.get(String(personId)) ?? "") ?? []).map((address) => ({ address, _id })),
  );
  // With a minimum of 2, an address whose profiles were changed on Monday and Friday gives
  // Friday's, and an address with one profile gives none.
  const latest = Object.values(groupBy(entries, "address"))
    .filter((ofAddress) => ofAddress.length >= minimumCountToSync)
    .flatMap(([first]) => first?._id ?? []);
  _console.log("-->", accountId, "::Profiles to be sync:", latest.length);
  for (const _id of latest) {
    // Read anew, as the profile may have changed or gone during the others' turns; if it is gone,
    // nothing is synced.
    for (const sourceDoc of profiles.table.find({ selector: { _id } }))
      syncData({
        sourceDoc,
        options: {},
        collection: profiles,
        collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES,
        accountIdFields: ["personId"],
      });
    await othersTurn();
  }
  _console.log("-->", accountId, "::Profiles synced successful!");
}
