/*
 * Shared maker of containers that load one person's profile in a community, where the caller names
 * the publication and shapes its terms from the person's id. The profile is read from the
 * collection only after the subscription has loaded.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = CommunityProps & Readonly<{ person?: Readonly<{ _id?: string }> | null | undefined }>;
type Added = Readonly<{ profile?: RecordIn<"people-profiles"> | undefined }>;

/** Brings how a person takes part in the event, by a publication that says in its own terms whom it is asked for. */
export const forOnePerson = (
  publicationName: string,
  termsFor: (personId: string) => object,
  composerName?: string,
) =>
  composeWithTracker(
    ({ person, communityId }: Needed, onData: OnData<Added>) => {
      const personId = person?._id;
      // Without a person the view gets an answer with no profile prop, and termsFor is not called.
      if (!personId) return onData(null, {});
      // communityId is spread last, so termsFor can't replace it.
      if (subscribe(publicationName, { ...termsFor(personId), communityId }).isLoading()) return;
      const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
      onData(null, { profile: profiles.findOne({ personId, communityId }) });
    },
    { propsToWatch: ["person", "communityId"] },
    composerName === undefined ? {} : { composerName },
  );
