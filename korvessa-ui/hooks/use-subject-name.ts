import { findCollection, getCollection } from "korvessa-platform/collection/registry";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { RouteParams } from "korvessa-ui/router/routes";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { useMemo } from "korvessa-vendor/react";

const {
  MEETINGS,
  ORGANIZATIONS_PROFILES,
  ORGANIZATIONS_PROFILES_SEARCH,
  PEOPLE_PROFILES,
  PEOPLE_PROFILES_SEARCH,
} = COLLECTIONS_NAMES;

type Subject = Readonly<Record<"personId" | "organizationId" | "meetingId", string | undefined>>;

/** Whoever comes from a list has the name there already. */
function findName({ personId, organizationId, meetingId }: Subject): string | undefined {
  if (personId) {
    const profile = getCollection(PEOPLE_PROFILES).findOne({ personId });
    return (profile ?? findCollection(PEOPLE_PROFILES_SEARCH)?.findOne({ personId }))?.getFullName();
  }
  if (organizationId) {
    const profile = getCollection(ORGANIZATIONS_PROFILES).findOne({ organizationId });
    return (profile ?? findCollection(ORGANIZATIONS_PROFILES_SEARCH)?.findOne({ organizationId }))?.name;
  }
  return meetingId ? getCollection(MEETINGS).findOne(meetingId)?.name : undefined;
}

/**
 * The name of the person, organisation or meeting that a page is about, as soon as it has arrived. It stays while the
 * list from which its reader comes goes, and the page's own data are on their way.
 */
export function useSubjectName(routeParams: RouteParams = {}): string | undefined {
  const { personId, organizationId, meetingId } = routeParams;
  const find = useMemo(() => {
    let last: string | undefined;
    return () => (last = findName({ personId, organizationId, meetingId }) || last);
  }, [personId, organizationId, meetingId]);
  return useTracker(find, [find]);
}
