/*
 * Gathers what the controls about people and meetings need to decide before they are drawn: whom
 * they concern, which requests to meet exist already, and whether managing a meeting is barred.
 * The search reads live data through a hook, whereas the other functions compute their answer from
 * their arguments alone.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { RouteParams } from "korvessa-ui/router/routes";
import { adds } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Id = string | null | undefined;

/** A member's requests to meet somebody; none until they have arrived. */
export function useWantToMeetSearch({
  personId,
  recipientId: requesteeId,
  communityId,
}: Readonly<Record<"personId" | "recipientId" | "communityId", Id>>): RecordIn<"meetings-wantToMeet">[] {
  // The ids are repeated as dependencies so that another person or community starts a new search.
  return useTracker(() => {
    // An incomplete set of ids ends here, before anything is subscribed to.
    if (!personId || !requesteeId || !communityId) return [];
    const terms = { personId, requesteeId, communityId };
    // The subscription and the local query share the same terms. Returning early while it loads
    // means an empty list can also stand for "not known yet".
    if (subscribe("meetings/wantToMeet#search", terms).isLoading()) return [];
    return getCollection(COLLECTIONS_NAMES.WANT_TO_MEET).findBy("search", terms).fetch();
  }, [personId, requesteeId, communityId]);
}

type Given = Readonly<{ recipientId?: Id }>;

/** Whom a control is about: who is given, else who is named by the page's address. */
export const attendeeControlsDataTransform = ({
  recipientId,
  routeParams,
  appRouter,
}: Given &
  Readonly<{ routeParams?: RouteParams | undefined; appRouter?: Pick<AppRouter, "getPathParams"> }>) => ({
  recipientId: recipientId ?? routeParams?.["personId"] ?? appRouter?.getPathParams()["personId"],
});

/** A preview without a person shows the member who looks at it. */
export const attendeeControlsPreviewDataTransform = ({
  recipientId,
  personId,
}: Given & Readonly<{ personId?: Id }>) => ({ recipientId: recipientId ?? personId });

export const attendeeControlsPreviewComposer = adds(
  "attendeeControlsPreview",
  attendeeControlsPreviewDataTransform,
);

type Access = Readonly<{
  handoutsUploadAllowed?: boolean | undefined;
  checkInAllowed?: boolean | undefined;
  editSurveysAllowed?: boolean | undefined;
  meeting: Pick<RecordIn<"meetings">, "isPrivate" | "isTalkNow" | "getMembershipFor">;
  personId?: Id;
  isAdmin?: boolean | undefined;
  isKorvessaAdmin?: boolean | undefined;
  community: Pick<Community, "allowMaterialUploadBySpeakers">;
}>;

/** Whether a member may neither change the materials of a meeting nor check people in. */
export function doesNotHaveAccessToManage({
  handoutsUploadAllowed = false,
  checkInAllowed = false,
  editSurveysAllowed = false,
  meeting,
  personId,
  isAdmin = false,
  isKorvessaAdmin = false,
  community,
}: Access): boolean {
  if (isAdmin || isKorvessaAdmin) return false;
  // For a public meeting any one of the three permissions is enough.
  if (!meeting.isPrivate) return !handoutsUploadAllowed && !checkInAllowed && !editSurveysAllowed;
  // For a private meeting a membership comes first, and of the permissions only
  // handoutsUploadAllowed counts: a member with checkInAllowed alone gets true, that is, no
  // access.
  const membership = meeting.getMembershipFor({ personId });
  if (!membership) return true;
  // Such a meeting also needs the community's consent, which no permission of the member replaces.
  if (meeting.isTalkNow && !community.allowMaterialUploadBySpeakers) return true;
  // A membership that was canceled, declined or never answered counts as little as none.
  return (
    !handoutsUploadAllowed ||
    membership.includesCanceledRole() ||
    membership.includesDeclinedRole() ||
    membership.includesUnrespondedRole()
  );
}
