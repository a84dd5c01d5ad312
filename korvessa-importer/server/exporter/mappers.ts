import type Community from "korvessa-collections/models/communities/community";
import type Profile from "korvessa-collections/models/people/profile";

/** Answers a column's value for a person in a community. */
export type PeopleMapper = (profile: Profile, community: Community) => unknown;

/** The columns that all communities have, by their names, in the order in which they are exported. */
export const PEOPLE_CUSTOM_FIELDS_MAPPER: Readonly<Record<string, PeopleMapper>> = {
  externalId: ({ membership }) => membership?.externalId,
  firstName: ({ firstName }) => firstName,
  lastName: ({ lastName }) => lastName,
  email: (profile) => profile.primaryEmail(),
  photo: ({ picture }, community) =>
    picture?.url?.startsWith("/") ? community.appHost() + picture.url : picture?.url,
  checkedInAt: ({ membership }, community) =>
    membership?.checkedInEventAt &&
    community.getDateTimeInTimeZone(membership.checkedInEventAt).format("YYYY-MM-DD HH:mm"),
  creditsEarned: ({ ceuCredits }) => ceuCredits,
};

/** An import knows these names again. */
export const PEOPLE_COLUMNS = [
  { field: "externalId", friendlyName: "Id" },
  { field: "firstName", friendlyName: "First name" },
  { field: "lastName", friendlyName: "Last name" },
  { field: "email", friendlyName: "E-mail" },
  { field: "photo", friendlyName: "Photo" },
] as const;

export const SESSIONS_ATTENDED = "sessionsAttended";

/** For certificates, where an event checks people in at its entrance or at the doors of sessions, or gives credits. No import reads them. */
export const findAttendanceColumns = ({
  isEventCheckInEnabled,
  isAgendaCheckInEnabled,
  hasMeetingWithCeuCredit,
}: Community) => [
  ...(isEventCheckInEnabled ? [{ field: "checkedInAt", friendlyName: "Checked in" }] : []),
  ...(isAgendaCheckInEnabled || hasMeetingWithCeuCredit
    ? [{ field: SESSIONS_ATTENDED, friendlyName: "Sessions attended" }]
    : []),
  ...(hasMeetingWithCeuCredit ? [{ field: "creditsEarned", friendlyName: "Credits earned" }] : []),
];
