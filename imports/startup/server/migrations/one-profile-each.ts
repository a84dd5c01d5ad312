import type { Document } from "korvessa-platform/documents/types";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { mergeWith, omit, union } from "korvessa-vendor/lodash";

const { COMMUNICATION_CAMPAIGN_RUN_LOGS, COMMUNITIES, GAMES_SCORES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** What names a profile by its id. */
const WITH_PROFILE_ID = [GAMES_SCORES, COMMUNICATION_CAMPAIGN_RUN_LOGS];

const pointsOf = ({ points }: Document): number => (typeof points === "number" ? points : 0);

/** What is said of the person in both profiles comes from the one that was always shown. */
function join(shown: Document, other: Document): Document {
  const joined = mergeWith({}, other, shown, (one: unknown, two: unknown) =>
    Array.isArray(one) && Array.isArray(two) ? union(one, two) : undefined,
  );
  const points = pointsOf(shown) + pointsOf(other);
  return { ...omit(joined, "points"), ...(points > 0 && { points }), _id: shown._id, needsToBeCounted: true };
}

/**
 * A person could have several profiles in one event, of which all but the first were hardly ever found. The table is
 * opened without the collection's own indexes: that which keeps them unique can only be built afterwards.
 */
export const oneProfileEach: Migration = {
  number: 2,
  name: "keep one profile for each person in an event",
  run: (store) =>
    eachInBatches(store, PEOPLE_PROFILES, {}, (profile) => {
      const { _id, personId, communityId } = profile;
      const profiles = store.open(PEOPLE_PROFILES);
      const [shown] = profiles.find({ selector: { personId, communityId }, limit: 1 });
      if (!personId || !communityId || !shown || shown._id === _id) return;
      profiles.remove({ _id });
      const { _id: kept, removedAt, ...fields } = join(shown, profile);
      const isLeaving = shown["removedAt"] && profile["removedAt"];
      profiles.update(
        { _id: kept },
        isLeaving ? { $set: { ...fields, removedAt } } : { $set: fields, $unset: { removedAt: "" } },
      );
      for (const name of WITH_PROFILE_ID)
        store.open(name).update({ profileId: _id }, { $set: { profileId: kept } }, { multi: true });
      store.open(COMMUNITIES).update({ _id: communityId }, { $set: { needsToBeCounted: true } });
    }),
};
