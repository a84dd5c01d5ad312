/*
 * Shows the page of one person. PersonPage hands the route's parameters to the composed Person,
 * whose wrappers supply the profile and the list of fields. PersonView puts portrait, name and job
 * at the top and lists the remaining fields that have a text below. Without a profile it shows a
 * notice with a way back to all people.
 */
import { Nothing } from "imports/ui/first-screens/message";
import { jobOf, Portrait } from "imports/ui/first-screens/person-card";
import { withPeopleFields } from "imports/ui/first-screens/with-people-fields";
import type { PeopleField } from "imports/ui/first-screens/with-people-fields";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { communityAware } from "korvessa-ui/composers/community-aware";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import profileByPersonId from "korvessa-ui/containers/helpers/people/profiles/by-person-id";
import type { PageProps } from "korvessa-ui/router/routes";
import { compose } from "korvessa-ui/util/compose/composer";
import { textOf } from "korvessa-utilities/common/operation";
import { getUrl } from "korvessa-utilities/constants/system-pages";

type Props = Readonly<{
  profile?: RecordIn<"people-profiles"> | undefined;
  /**
   * Decides which details are shown, with what label and in what order; the profile only supplies
   * the texts.
   */
  fields: readonly PeopleField[];
}>;

/** These stand below the name already. */
const JOB: readonly string[] = ["title", "companyName"];

/** What somebody says of himself. */
function PersonView({ profile, fields }: Props) {
  // All that is known here is that no profile came, so the notice names both possible reasons and
  // does not choose between them.
  if (!profile)
    return (
      <Nothing>
        <h1>There is nobody to show</h1>
        <p>This person has left the event, or does not want to be found.</p>
        <AppLink to={getUrl("ATTENDEES")} className="button main">
          See all people
        </AppLink>
      </Nothing>
    );
  return (
    <article>
      <header className="person">
        <Portrait profile={profile} />
        <div>
          <h1>{profile.getFullName()}</h1>
          <p className="job">{jobOf(profile)}</p>
        </div>
      </header>
      <dl>
        {fields.map(({ name, label }) => {
          // A field of JOB counts as having no text, and a field without text gives no row at all,
          // so no label stands alone. With title, city and an empty phone, only city gets a row.
          const text = JOB.includes(name) ? undefined : textOf(profile, name);
          return (
            text && (
              <div key={name}>
                <dt>{label}</dt>
                <dd>{text}</dd>
              </div>
            )
          );
        })}
      </dl>
    </article>
  );
}

/**
 * Composed once at module level, so that the component keeps its identity from one render to the
 * next.
 */
const Person = compose(
  communityAware({ callerName: "Person" }),
  withPeopleFields,
  profileByPersonId(),
)(PersonView);

/**
 * PersonView does not read routeParams; they are passed for the wrappers, which find the person by
 * them.
 */
export default function PersonPage({ routeParams }: PageProps) {
  return <Person routeParams={routeParams} />;
}
