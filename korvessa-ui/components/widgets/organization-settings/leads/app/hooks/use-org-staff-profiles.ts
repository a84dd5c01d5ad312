/*
 * Subscribes to an organisation's memberships and joins them with the people's profiles of one
 * community. Members with a profile end up in staffProfiles, the remaining ids in awaitedIds. The
 * tracked function runs again when its arguments or the records it read change.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { compact, difference, sortBy } from "korvessa-vendor/lodash";

const { ORGANIZATIONS_MEMBERSHIPS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

type Profile = RecordIn<typeof PEOPLE_PROFILES>;
type Found = Readonly<{
  isLoading?: boolean;
  staffProfiles: readonly Profile[];
  /** Those of them who have yet to join the event. */
  awaitedIds: readonly string[];
}>;

/** An organisation's staff, from the moment on in which somebody wants to choose one of them. */
export function useOrgStaffProfiles({
  organizationId,
  communityId,
  clickedReassign,
}: Readonly<{ organizationId: string; communityId: string; clickedReassign: boolean }>): Found &
  Readonly<{ findProfile: (personId: string | null | undefined) => Profile | undefined }> {
  const found = useTracker((): Found => {
    // Before the flag is set there is no subscription, and isLoading stays undefined rather than
    // true.
    if (!clickedReassign) return { staffProfiles: [], awaitedIds: [] };
    const place = { organizationId, communityId };
    const isLoading = subscribe("organizations/memberships#byOrganizationId", place).isLoading();
    // Memberships without a personId are dropped here, so they count neither as present nor as
    // awaited.
    const peopleIds = compact(
      getCollection(ORGANIZATIONS_MEMBERSHIPS)
        .findBy("organizationId", place)
        .map(({ personId }) => personId),
    );
    const staffProfiles =
      peopleIds.length > 0
        ? getCollection(PEOPLE_PROFILES).findBy("peopleIds", { peopleIds, communityId }).fetch()
        : [];
    const present = staffProfiles.map(({ personId }) => personId);
    // While memberships load, a missing profile proves nothing, so nobody is called awaited yet.
    // Afterwards, ids 1, 2 and 3 with profiles for 1 and 3 leave 2.
    return {
      isLoading,
      staffProfiles: sortBy(staffProfiles, (profile) => profile.getFullName()),
      awaitedIds: isLoading ? [] : difference(peopleIds, present),
    };
  }, [organizationId, communityId, clickedReassign]);
  // Looks beyond the staff, at whatever profiles the browser has for this community.
  const findProfile = (personId: string | null | undefined) =>
    personId ? getCollection(PEOPLE_PROFILES).findOne({ personId, communityId }) : undefined;
  return { ...found, findProfile };
}
