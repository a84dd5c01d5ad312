/*
 * Marks the phone number attribute of people's profiles as shown to signed-in users, wherever the
 * stored attribute does not say yet. The selector does the choosing, and each attribute it finds
 * gets one small write.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PHONE_NUMBER_ATTRIBUTE } from "korvessa-utilities/constants/community-feature-hooks";

const { PEOPLE_PROFILES, PROFILES_ATTRIBUTES } = COLLECTIONS_NAMES;

/** Whoever opened an event's page of speakers got their phone numbers. */
export const hidePhoneNumbers: Migration = {
  number: 29,
  name: "show phone numbers to members only",
  // `$exists: false` passes over a stored `false` as well as a stored `true`, so a choice once
  // made stays and a second run has nothing to do.
  run: (store) =>
    eachInBatches(
      store,
      PROFILES_ATTRIBUTES,
      {
        collectionName: PEOPLE_PROFILES,
        name: PHONE_NUMBER_ATTRIBUTE.name,
        displaySignedInUsers: { $exists: false },
      },
      ({ _id }) =>
        void getCollection(PROFILES_ATTRIBUTES).table.update(
          { _id },
          { $set: { displaySignedInUsers: true } },
        ),
    ),
};
