import byRecipientId from "korvessa-ui/containers/helpers/people/profiles/by-recipient-id";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import type { RouteParams } from "korvessa-ui/router/routes";
import type { PropsWithChildren, ReactNode } from "korvessa-vendor/react";

type Found = PropsWithChildren<Readonly<{ recipient?: unknown; meeting?: unknown }>>;

const ofPerson = ({ recipient, children }: Found): ReactNode => (recipient ? children : null);
const ofMeeting = ({ meeting, children }: Found): ReactNode => (meeting ? children : null);

const OfPerson = byRecipientId()(ofPerson);
const OfMeeting = meetingById()(ofMeeting);

type Props = PropsWithChildren<Readonly<{ routeParams?: RouteParams | undefined }>>;

/** Controls for whom or what the page is about, as long as they are there. In the page editor there is nobody. */
export function OfSubject({ routeParams, children }: Props): ReactNode {
  const { personId, meetingId } = routeParams ?? {};
  if (personId) return <OfPerson recipientId={personId}>{children}</OfPerson>;
  return meetingId ? <OfMeeting meetingId={meetingId}>{children}</OfMeeting> : children;
}
