import { forOnePerson } from "korvessa-ui/containers/helpers/profiles/for-one-person";

/** Brings how a person takes part in the event. */
export const forPersonData = () =>
  forOnePerson(
    "people/profiles#byPeopleIds-v2",
    (personId) => ({ peopleIds: [personId] }),
    "profileByPersonIdDataTrackerMapper",
  );
