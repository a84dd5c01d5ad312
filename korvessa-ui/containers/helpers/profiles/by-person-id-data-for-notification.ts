import { forOnePerson } from "korvessa-ui/containers/helpers/profiles/for-one-person";

/** Brings the profile that counts the reader's notifications. */
export const byPersonIdDataForNotification = () =>
  forOnePerson("people/profiles#byPersonIdForNotification", (personId) => ({ personId }));
