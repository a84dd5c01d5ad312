/*
 * Draws a person in short: a portrait, the full name and a line about the job. PersonCard joins
 * them into a list item that links to the person's page, while jobOf and Portrait can also be used
 * alone.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { getUrl } from "korvessa-utilities/constants/system-pages";

type Profile = RecordIn<"people-profiles">;

/**
 * Missing or empty parts are dropped before joining, so no stray comma is left: a title "Baker"
 * without a company gives "Baker", and neither gives an empty string.
 */
export const jobOf = ({ title, companyName }: Profile): string =>
  [title, companyName].filter(Boolean).join(", ");

/** The picture of somebody, or his initials. */
export function Portrait({ profile }: Readonly<{ profile: Profile }>) {
  // The url only decides whether there is a picture; the address shown comes from photoUrl().
  // Picture and initials are both hidden from screen readers, since in the card the name stands
  // beside them.
  const { picture, firstName = "", lastName = "" } = profile;
  return picture?.url ? (
    <img className="portrait" src={profile.photoUrl()} alt="" loading="lazy" />
  ) : (
    <span className="portrait" aria-hidden="true">
      {firstName.charAt(0)}
      {lastName.charAt(0)}
    </span>
  );
}

/** Somebody in a list; leads to the page about him. */
export const PersonCard = ({ profile }: Readonly<{ profile: Profile }>) => (
  <li>
    <AppLink to={getUrl("ATTENDEE_DETAILS", { personId: profile.personId })} className="card person">
      <Portrait profile={profile} />
      <span>
        <strong>{profile.getFullName()}</strong>
        <span className="job">{jobOf(profile)}</span>
      </span>
    </AppLink>
  </li>
);
