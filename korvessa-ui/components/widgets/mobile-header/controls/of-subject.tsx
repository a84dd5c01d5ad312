import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import { withOrganization } from "korvessa-ui/containers/helpers/organizations";
import byRecipientId from "korvessa-ui/containers/helpers/people/profiles/by-recipient-id";
import type { RouteParams } from "korvessa-ui/router/routes";
import type { PropsWithChildren, ReactNode } from "korvessa-vendor/react";

type Found = PropsWithChildren<Readonly<{ recipient?: unknown; meeting?: unknown; profile?: unknown }>>;

/** The row of controls needs no room any more. */
const notThere = <span hidden className="not-there" />;

const OfPerson = byRecipientId()(({ recipient, children }: Found) => (recipient ? children : notThere));
const OfMeeting = meetingById()(({ meeting, children }: Found) => (meeting ? children : notThere));
const OfOrganization = withOrganization()()(({ profile, children }: Found) =>
  profile ? children : notThere,
);

type Props = PropsWithChildren<Readonly<{ routeParams?: RouteParams | undefined }>>;

/** Controls for whom or what the page is about, as long as they are there. In the page editor there is nobody. */
export function OfSubject({ routeParams, children }: Props): ReactNode {
  const { personId, meetingId, organizationId } = routeParams ?? {};
  if (personId) return <OfPerson recipientId={personId}>{children}</OfPerson>;
  if (meetingId) return <OfMeeting meetingId={meetingId}>{children}</OfMeeting>;
  return organizationId ? (
    <OfOrganization organizationId={organizationId}>{children}</OfOrganization>
  ) : (
    children
  );
}
