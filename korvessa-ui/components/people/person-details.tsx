/*
 * Shows a person's picture and full name, or a line of text in their place as long as there is no
 * profile.
 */
import type { PersonDetails } from "korvessa-ui/containers/people/person-details";

/** One member of the community. */
export function PersonDetailsView({ profile, isLoading }: PersonDetails) {
  // A missing profile decides first: one that is already there stays visible during loading,
  // marked by aria-busy alone.
  if (!profile) return <p role="status">{isLoading ? "Loading …" : "There is nobody here to be shown."}</p>;
  return (
    <article aria-busy={isLoading}>
      <img src={profile.photoUrl()} alt="" width={96} height={96} />
      <h1>{profile.getFullName()}</h1>
    </article>
  );
}
