import appActions from "korvessa-ui/actions/app-actions";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import {
  membershipState,
  SCHEDULE_CONTROL_ICON_CLASSES,
} from "korvessa-ui/components/shared/controls/membership-state";
import type { MembershipState } from "korvessa-ui/components/shared/controls/membership-state";
import { mayLeave } from "korvessa-ui/components/shared/controls/permissions";
import { Icon } from "korvessa-ui/components/shared/icon";
import { returnTo } from "korvessa-ui/composers/return-to-aware/actions";
import { presentAddress } from "korvessa-ui/composers/return-to-aware/present-address";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { isSecondTap } from "korvessa-ui/util/second-tap";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { useUnsent } from "korvessa-ui/hooks/use-unsent";
import { showFailed } from "korvessa-ui/notifications/notices";
import type { AppDispatch, StoreState } from "korvessa-ui/store-state";
import { whyFailed } from "korvessa-ui/util/why-failed";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { useState } from "korvessa-vendor/react";
import type { MouseEvent } from "korvessa-vendor/react";
import { useDispatch, useSelector } from "korvessa-vendor/react-redux";

/** `part` is the part of the sheet around the control that says how buttons look. */
type Classes = Readonly<Record<"root" | "status" | "join" | "leave", string> & { part?: string }>;

const USUAL_CLASSES: Classes = {
  root: "membership",
  status: "membership_status",
  part: "button",
  join: "",
  leave: "m-outline",
};

/** The control as cards show it: small, and beside the text. */
export const SCHEDULE_CONTROL_CARDS_CLASSES: Classes = {
  root: "membership flexcard_membership",
  status: "membership_status",
  join: "button m-small",
  leave: "button m-small m-outline",
};

/** Lists bring their own; by default the application's are taken. They tell the member what has failed. */
export type MembershipActions = Readonly<{
  addMembership?: ((seat: Readonly<{ personId: string; meetingId: string }>) => unknown) | undefined;
  removeMembership?:
    | ((
        leaving: Readonly<{ personId: string; meetingIds: string[]; mandatory?: boolean | undefined }>,
      ) => unknown)
    | undefined;
}>;

type Does = NonNullable<MembershipState["action"]>["does"];

type Props = MembershipActions &
  Readonly<{
    meeting: RecordIn<"meetings">;
    membership?: RecordIn<"meetings-memberships"> | null | undefined;
    /** Whether the community's rules let the member join meetings. */
    isAllowed?: boolean | undefined;
    isLoggedIn?: boolean | undefined;
    styleName: StyleName;
    classes?: Classes;
  }>;

const selectPersonId = ({ auth }: StoreState) => auth.get("personId");
const selectUserId = ({ auth }: StoreState) => auth.get("userId");

/** Lets a member join a public meeting, or leave it, and says how they stand to it. */
export function MembershipView({
  meeting,
  membership,
  isAllowed = true,
  isLoggedIn = false,
  addMembership,
  removeMembership,
  styleName,
  classes = USUAL_CLASSES,
}: Props) {
  const dispatch: AppDispatch = useDispatch();
  const personId = useSelector(selectPersonId);
  const userId = useSelector(selectUserId);
  // Whoever has left may join again before the server has answered: without a connection that takes long.
  const [underWay, setUnderWay] = useState<Does>();
  const [isUnsent, noteUnsent] = useUnsent(membership ? meeting._id : undefined);
  const { status, action } = membershipState(meeting, membership, isLoggedIn);
  const isOffered = useTracker(() => {
    if (!action) return false;
    return action.does === "signIn" || isAllowed || (action.does === "leave" && mayLeave(meeting, userId));
  });
  const { _id: meetingId, name = "", mandatory } = meeting;

  const join = () => {
    const seat = { personId: personId ?? "", meetingId };
    return addMembership
      ? addMembership(seat)
      : dispatch(appActions.getAction("memberships", "create")(seat));
  };
  const leave = () => {
    const leaving = { personId: personId ?? "", meetingIds: [meetingId], mandatory };
    return removeMembership
      ? removeMembership(leaving)
      : dispatch(appActions.getAction("memberships", "destroy")(leaving));
  };
  const act = (does: Does) => (event: MouseEvent) => {
    // The card around it is a link.
    event.preventDefault();
    event.stopPropagation();
    // After the first tap the other button has taken its place.
    if (isSecondTap(event) || underWay === does) return;
    if (does === "signIn") {
      dispatch(returnTo(presentAddress()));
      window.appRouter?.push(getUrl("LOGIN"));
      return;
    }
    setUnderWay(does);
    noteUnsent();
    const done = (): void => setUnderWay((last) => (last === does ? undefined : last));
    const fail = (error: unknown): void => {
      done();
      // Joining says it by itself.
      if (does === "leave") showFailed(whyFailed(error, "You could not leave this session."));
    };
    Promise.resolve(does === "join" ? join() : leave()).then(done, fail);
  };
  if (!status && !isOffered) return null;
  return (
    <div className={classes.root}>
      {status && (
        <span className={classes.status} data-status={status.key} role="status">
          <Icon name={SCHEDULE_CONTROL_ICON_CLASSES[status.key]} /> {status.text}
          {isUnsent && ", not sent yet"}
        </span>
      )}
      {action && isOffered && (
        <AppLink
          As="button"
          {...styleName(classes.part, action.does === "leave" ? classes.leave : classes.join)}
          aria-busy={underWay === action.does}
          data-cy={`membership-${action.does}`}
          onClick={act(action.does)}
        >
          {action.text}
          <span className="unseen">: {name}</span>
        </AppLink>
      )}
    </div>
  );
}
