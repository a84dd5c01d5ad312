/*
 * Gathers what the live webinar widget shows about the meeting named in the page's path. The
 * router gives the id, by which the meeting is found; the memberships and profiles follow, and
 * `withHosts` finally narrows the profiles to those who receive the others. Steps use props added
 * by the ones listed before them, as `withMeetingId` does with `appRouter`, so their order in
 * `compose` matters.
 */
import Meeting from "korvessa-collections/models/meetings/meeting";
import { getCollection } from "korvessa-platform/collection/registry";
import { ZemloWebinarWidget } from "korvessa-ui/components/widgets/zemlo-webinar";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";
import { withIsPreview } from "korvessa-ui/composers/with-is-preview";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import { forMeetingAndPersonData } from "korvessa-ui/containers/helpers/meetings/memberships";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { getPeopleByRole } from "korvessa-ui/containers/widgets/people/people-base";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SAMPLE_MEETING } from "korvessa-utilities/constants/preview-samples";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { TYPES } from "korvessa-utilities/constants/system-pages";

type Shown = Readonly<{ meeting: RecordIn<"meetings"> | undefined }>;

/**
 * What `withHosts` reads from the steps before it. The records are optional, so it has to work
 * without them.
 */
type Found = Pick<WidgetPlace, "page"> &
  Readonly<{
    meeting?: Pick<RecordIn<"meetings">, "communityId"> | undefined;
    membership?: RecordIn<"meetings-memberships"> | undefined;
    memberships?: readonly RecordIn<"meetings-memberships">[] | undefined;
    profiles?: readonly RecordIn<"people-profiles">[] | undefined;
  }>;

/**
 * Who receives the others. Among those who meet in private it is everybody; elsewhere whoever does more than listen.
 * Somebody with two roles is there twice.
 */
const withHosts = adds("withHosts", (props: Found) => {
  // Missing lists count as empty, so that the grouping below can run before there is anything to
  // group.
  const { page, meeting, membership, memberships = [], profiles = [] } = props;
  const communityId = meeting?.communityId;
  // Roles are looked up again when the community changes. `$ne: true` also matches roles without
  // the field, so only those expressly hidden are left out.
  const roles = useTracker(
    () =>
      getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES)
        .find({ communityId, hideOnDetails: { $ne: true } })
        .fetch(),
    [communityId],
  );
  // With two attendees and one speaker, a private meeting lists all three profiles; on another
  // page the attendees' group gives an empty list and just the speaker remains.
  const isPrivate = page?.systemPageType === TYPES.MEETINGS_VIRTUAL_PRIVATE_DETAILS;
  const groups = Object.entries(getPeopleByRole({ memberships, profiles, roles }));
  return {
    userMembership: membership,
    hasMembership: Boolean(membership?._id),
    memberships,
    profiles: groups.flatMap(([key, group]) =>
      isPrivate || key !== ROLES_KEYS.ATTENDEE ? group.profiles : [],
    ),
  };
});

/** The live part of the page's meeting. */
export default compose(
  widget("ZEMLOWebinar"),
  currentPersonAware(),
  withAppRouter(),
  adds("withMeetingId", ({ appRouter }: Readonly<{ appRouter: AppRouter }>) => ({
    meetingId: appRouter.getPathParams()["meetingId"],
  })),
  withDataByContext(
    adds("withSample", (): Partial<Shown> => ({ meeting: new Meeting(SAMPLE_MEETING) })),
    meetingById(),
  ),
  forMeetingAndPersonData(),
  withIsPreview,
  withHosts,
)(ZemloWebinarWidget);
