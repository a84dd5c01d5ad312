/*
 * Shows how full a session is and lets the member join or leave it. Seat puts the member's own
 * place and the free seats into words and leaves the action to SeatButton. That one picks between
 * a sign-in link, a join button, a cancel button and nothing, depending on who is signed in, the
 * membership and the session. The buttons dispatch membership actions and change no props
 * themselves; the new state has to come from the parent.
 */
import { appActions } from "korvessa-ui/actions/app-actions";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { AppDispatch, StoreState } from "korvessa-ui/store-state";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { useState } from "korvessa-vendor/react";
import { useDispatch, useSelector } from "korvessa-vendor/react-redux";

type Meeting = RecordIn<"meetings">;
type Membership = RecordIn<"meetings-memberships">;

const people = (count: number): string => `${count} ${count === 1 ? "person" : "people"}`;

/** How many can still come, in words. */
function describeSeats({
  capacity,
  membershipsCount = 0,
  waitListCount = 0,
  enabledForWaitList,
}: Pick<Meeting, "capacity" | "membershipsCount" | "waitListCount" | "enabledForWaitList">): string {
  // A capacity of 0 is treated like a missing one: the session has no limit.
  if (!capacity) return "Open to everybody";
  // With 20 seats and 18 members the text is "2 of 20 seats free". With 22 members the result is
  // -2, which counts as full just as 0 does.
  const free = capacity - membershipsCount;
  if (free > 0) return `${free} of ${capacity} seats free`;
  if (!enabledForWaitList) return "Full";
  return waitListCount > 0 ? `Full, ${people(waitListCount)} on the wait list` : "Full, with a wait list";
}

const selectPersonId = ({ auth }: StoreState) => auth.get("personId");

type Props = Readonly<{ meeting: Meeting; membership: Membership | undefined }>;

/** Tells how many seats there are and whether the member has one; lets him join the session and leave it again. */
export const Seat = (props: Props) => (
  <div className="seat">
    <p className="seats">
      <strong role="status">{props.membership && describePlace(props.membership)}</strong>
      {describeSeats(props.meeting)}
    </p>
    <SeatButton {...props} />
  </div>
);

const describePlace = (membership: Membership): string => {
  // Asked before the role, so that somebody on the wait list is never told that he has a seat.
  if (membership.isWaitListed) return "You are on the wait list";
  return membership.includesAttendeeRole() ? "You have a seat" : "You take part";
};

function SeatButton({ meeting, membership }: Props) {
  const dispatch: AppDispatch = useDispatch();
  const personId = useSelector(selectPersonId);
  const [isSending, setIsSending] = useState(false);
  const { _id: meetingId, name = "", mandatory } = meeting;

  // Stands below the hooks because React needs them to run in the same order in each render.
  if (!personId)
    return (
      <AppLink to={getUrl("LOGIN")} className="button">
        Sign in to join
      </AppLink>
    );

  // Wraps a change into a click handler that runs one request at a time. The button is only marked
  // busy and not disabled, so this check is what stops a second click.
  const send = (change: () => Promise<unknown>) => () => {
    if (isSending) return;
    setIsSending(true);
    // Given for success and failure alike: the button becomes usable again in both cases, and a
    // rejection does not stay unhandled.
    const done = (): void => setIsSending(false);
    // The action itself tells the user why something is not possible.
    change().then(done, done);
  };
  const join = send(() => dispatch(appActions.getAction("memberships", "create")({ personId, meetingId })));
  const leave = send(() =>
    dispatch(appActions.getAction("memberships", "destroy")({ personId, meetingIds: [meetingId] })),
  );

  if (!membership) {
    const isFull = meeting.isOverCapacity();
    // Full and without a wait list there is nothing to join, so only the words of describeSeats
    // remain.
    if (isFull && !meeting.enabledForWaitList) return null;
    return (
      <button type="button" className="main" aria-busy={isSending} onClick={join}>
        {isFull ? "Join the wait list" : "Join"}
        <span className="unseen">: {name}</span>
      </button>
    );
  }
  // A mandatory session cannot be cancelled here, and neither can a part in it other than that of
  // an attendee.
  if (mandatory || !membership.includesAttendeeRole()) return null;
  return (
    <button type="button" aria-busy={isSending} onClick={leave}>
      Cancel
      <span className="unseen">: {name}</span>
    </button>
  );
}
