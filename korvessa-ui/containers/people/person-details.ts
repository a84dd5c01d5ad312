/*
 * Subscribes to the profile of one member and hands on what the local collection holds of it, with
 * a flag for loading. `communityAware` has to come first, because the tracker takes the
 * community's id for its terms.
 */
import type { Collections } from "korvessa-platform/collection/registry";
import { getCollection } from "korvessa-platform/collection/registry";
import { communityAware } from "korvessa-ui/composers/community-aware";
import type { Community } from "korvessa-ui/contexts/community";
import { compose } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = Readonly<{
  community: Community;
  /**
   * Watched for changes below, while the terms take the id from `community`.
   */
  communityId: string | null | undefined;
  personId: string;
}>;

export type PersonDetails = Readonly<{
  /** Nothing while it is loading, and when nobody may be shown. */
  profile: Collections["people-profiles"]["record"] | undefined;
  /**
   * False without a `profile` means that there is nobody to show; true means that one may still
   * come.
   */
  isLoading: boolean;
}>;

/** Brings what a page about one member of the community shows. */
export const personDetails = compose(
  communityAware({ callerName: "PersonDetails" }),
  composeWithTracker(
    ({ community, personId }: Needed, onData: OnData<PersonDetails>) => {
      // One set of terms serves the subscription and the lookup, so both ask for the same person
      // in the same community.
      const terms = { communityId: community._id, personId };
      const subscription = subscribe("people/profiles#byPersonId", terms);
      const profile = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOneBy("personId", terms);
      // Called before the profile has arrived too, so the page can show that it is loading.
      onData(null, { profile, isLoading: subscription.isLoading() });
    },
    { propsToWatch: ["communityId", "personId"] },
    { composerName: "personDetails" },
  ),
);
