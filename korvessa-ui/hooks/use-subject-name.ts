import { getCollection } from "korvessa-platform/collection/registry";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { RouteParams } from "korvessa-ui/router/routes";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

function findName({ personId, organizationId, meetingId }: RouteParams): string | undefined {
  if (personId) return getCollection(PEOPLE_PROFILES).findOne({ personId })?.getFullName();
  if (organizationId) return getCollection(ORGANIZATIONS_PROFILES).findOne({ organizationId })?.name;
  return meetingId ? getCollection(MEETINGS).findOne(meetingId)?.name : undefined;
}

/** The name of the person, organisation or meeting that a page is about, as soon as it has arrived. */
export const useSubjectName = (routeParams: RouteParams = {}): string | undefined =>
  useTracker(() => findName(routeParams), [routeParams]);
