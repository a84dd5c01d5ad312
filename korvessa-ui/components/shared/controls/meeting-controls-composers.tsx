/*
 * Prepares the properties that a meeting's controls work with, either from a sample or from live
 * data. The live chain settles which meeting is meant, looks up the meeting and the membership
 * where the parent has not given them, adds the permission, and finally builds the handler that
 * changes a role. Each step reads properties added by earlier ones, so their order matters.
 * Changing a role goes through an app action; canceling asks first and may then lead away from the
 * page.
 */
import Meeting from "korvessa-collections/models/meetings/meeting";
import appActions from "korvessa-ui/actions/app-actions";
import type { MembershipActions } from "korvessa-ui/components/shared/controls/membership-view";
import { Icon } from "korvessa-ui/components/shared/icon";
import { anewFor } from "korvessa-ui/composers/anew-for";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { RecordIn, RouteProps } from "korvessa-ui/containers/helpers/container";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import { forMeetingAndPersonData } from "korvessa-ui/containers/helpers/meetings/memberships";
import { withIsAllowed } from "korvessa-ui/containers/helpers/permissions/with-is-allowed";
import { useRouteParams } from "korvessa-ui/hooks/use-route-params";
import { confirm } from "korvessa-ui/notifications/confirm";
import type { AppDispatch } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { SAMPLE_MEETING } from "korvessa-utilities/constants/preview-samples";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import type { RoleKey } from "korvessa-utilities/constants/roles";
import { branch } from "korvessa-vendor/composers";
import type { MouseEvent } from "korvessa-vendor/react";

type Membership = RecordIn<"meetings-memberships">;

/** Answers the click's handler that gives the member another role in the meeting. */
export type UpdateMembershipRole = (roleKey: RoleKey) => ((event?: MouseEvent) => void) | undefined;

/**
 * The meeting and membership are optional even after the chain has run, so a control has to cope
 * without them.
 */
export type MeetingControlData = Readonly<{
  meeting?: RecordIn<"meetings"> | undefined;
  membership?: Membership | null | undefined;
  isAllowed?: boolean | undefined;
  isLoggedIn?: boolean | undefined;
  updateMembershipRole: UpdateMembershipRole;
}>;

/**
 * Serves as a click handler's maker that yields no handler, and below as the answer to a rejected
 * promise, which would otherwise be reported as unhandled.
 */
const doNothing = (): undefined => undefined;

/** In the page editor a control shows a sample and does nothing. */
export const meetingsControlsPreviewComposer: Composer<MeetingControlData & MembershipActions> = adds(
  "meetingsControlsPreview",
  () => ({
    meeting: new Meeting(SAMPLE_MEETING),
    isLoggedIn: true,
    addMembership: doNothing,
    removeMembership: doNothing,
    updateMembershipRole: doNothing,
  }),
);

type Given = RouteProps &
  Readonly<{
    meeting?: RecordIn<"meetings"> | undefined;
    /**
     * Null and undefined are treated alike: either one starts a lookup unless skipMembershipSub is
     * set.
     */
    membership?: Membership | null | undefined;
    /** The member's place in the meeting is here already, if they have one. */
    skipMembershipSub?: boolean | undefined;
  }>;

type Around = Readonly<{
  membership?: Membership | null | undefined;
  dispatch: AppDispatch;
  appRouter: AppRouter;
}>;

/**
 * Works in three stages: the surroundings are bound when the control is composed, the role when it
 * is drawn, and the returned function runs on the click. A role can thus be named during drawing
 * without changing anything.
 */
function changeRole({ membership, dispatch, appRouter }: Around): UpdateMembershipRole {
  return (roleKey) => () => {
    // Without a membership there is nothing to update, so the click is ignored and no question is
    // asked.
    if (!membership?.meetingId) return;
    const { meetingId, _id: membershipId } = membership;
    // A function rather than a started request, because canceling must wait for the answer to the
    // question while other roles are sent at once.
    const update = () =>
      dispatch(appActions.getAction("memberships", "updateRole")({ meetingId, membershipId, roleKey }));
    // The action itself tells the member what has failed.
    if (roleKey !== ROLES_KEYS.CANCELED) return void update().catch(doNothing);
    confirm({
      title: "Please confirm",
      text: "Are you sure you want to cancel this meeting?",
      okText: "Yes, Remove",
      // "Cancel" would be an answer to the question.
      cancelText: "No, keep it",
      icon: <Icon name="far fa-exclamation-circle" />,
      // Runs only on confirmation, so declining leaves the membership untouched.
      onOk: () => {
        // Remembered before the request starts, to be compared with the address once it has
        // finished.
        const page = appRouter.getPathname();
        // Whoever has gone elsewhere meanwhile stays there.
        const leave = () => appRouter.getPathname() === page && appRouter.push(`/${APP_PATHS.MY_AGENDA}`);
        // Leaving hangs on success; after a failure the member stays on the page.
        void update().then(leave, doNothing);
      },
    });
  };
}

/** Without any other hint the meeting is that of the page's address. */
const withIdOfPage = adds(
  "withIdOfPage",
  ({ meetingId, routeParams }: Given & Readonly<{ meetingId?: string }>) => {
    // Called on every render, even when the id is given, because hooks may not be called
    // conditionally.
    const present = useRouteParams();
    // The nearest source wins: a given meetingId, then the routeParams passed down, then those of
    // the current page.
    return { meetingId: meetingId ?? routeParams?.["meetingId"] ?? present["meetingId"] };
  },
);

/**
 * This signature is what callers see. The one below answers unknown, so the compiler does not
 * check that the chain really yields MeetingControlData; whoever changes a step must keep the two
 * in agreement.
 */
function bringMeeting(): Composer<MeetingControlData, Given>;
function bringMeeting(): unknown {
  // withIdOfPage has to come before the steps that use meetingId, and withUpdateRole after those
  // that bring membership, dispatch and appRouter. A given meeting skips the lookup and its own
  // _id replaces the id found before.
  return compose(
    currentPersonAware(),
    withAppRouter(),
    withReduxConnect(),
    withIdOfPage,
    anewFor("meetingId"),
    branch(
      ({ meeting }: Given) => Boolean(meeting),
      adds("withMeetingId", ({ meeting }: Given) => ({ meetingId: meeting?._id })),
      meetingById({ propsToWatch: ["membership", "isLoggedIn", "personId"] }),
    ),
    branch(
      ({ skipMembershipSub, membership }: Given) => !skipMembershipSub && !membership,
      forMeetingAndPersonData(),
    ),
    withIsAllowed({ target: TARGET_ROLES.MEETINGS_MEMBERSHIP, can: [CRUD.CREATE], group: GROUPS.MEETINGS }),
    adds("withUpdateRole", (around: Around) => ({ updateMembershipRole: changeRole(around) })),
  );
}

/** Brings a control the meeting, the member's place in it, and what they may do, as far as the parent gives none of it. */
export const meetingsControlsNonPreviewComposer = bringMeeting();
