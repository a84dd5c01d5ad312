/*
 * Gathers the person ids out of a lead's interactions, subscribes to their profiles and returns
 * their names by id, with a loading flag until the subscription is ready.
 */
import { generateProfilesObj } from "korvessa-ui/components/widgets/organization-settings/helpers";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { compact, uniq } from "korvessa-vendor/lodash";

type Options = Readonly<{
  communityId: string;
  interactions: readonly Readonly<{ personId?: string | undefined }>[];
}>;

type Found = Readonly<{ isLoading?: boolean; namesByIds: Readonly<Record<string, string>> }>;

/** The names of those who have acted. */
export function usePeopleFromInteractions({ communityId, interactions }: Options): Found {
  // Missing ids drop out and repeats count once: a, undefined, b, a becomes a, b. The array is new
  // at each render, so the dependencies below compare its joined text instead.
  const peopleIds = uniq(compact(interactions.map(({ personId }) => personId)));
  return useTracker((): Found => {
    // Without ids no subscription is opened, and isLoading stays undefined, which reads as not
    // loading.
    if (peopleIds.length === 0) return { namesByIds: {} };
    const isLoading = subscribe("people/profiles#byPeopleIds", { communityId, peopleIds }).isLoading();
    return { isLoading, namesByIds: generateProfilesObj(peopleIds, communityId) };
  }, [communityId, peopleIds.join()]);
}
