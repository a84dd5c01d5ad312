/*
 * Joins the person view to its container and hands it the id from the route, or an empty text
 * without one.
 */
import { PersonDetailsView } from "korvessa-ui/components/people/person-details";
import { personDetails } from "korvessa-ui/containers/people/person-details";
import type { PageProps } from "korvessa-ui/router/routes";

const PersonDetails = personDetails(PersonDetailsView);

/** Loaded with the first visit to it. */
export default function PersonPage({ routeParams: { personId = "" } }: PageProps) {
  return <PersonDetails personId={personId} />;
}
