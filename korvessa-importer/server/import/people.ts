import { findOrCreatePersonProfile } from "korvessa-collections/collections/users/sign-up";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { ImportContext, Outcome } from "korvessa-importer/server/import/context";
import { findPeopleIds, labelsAfter, nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import type Profile from "korvessa-collections/models/people/profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Who the row is about, if he is in the community: by the outside system's id, else by his e-mail address. */
export function findPerson(row: Row, context: ImportContext): Profile | undefined {
  const names = ["membership.externalId", "email"].flatMap((field) => nameIn(row, field) || []);
  const [personId] = findPeopleIds(names, context);
  const communityId = context.community._id;
  return personId
    ? getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId, communityId })
    : undefined;
}

/** A picture that a member has chosen himself stays until the outside system has another one than before. */
const pictureOf = (photo: unknown, existing: Profile | undefined): object =>
  typeof photo === "string" && photo !== existing?.importedImageUrl
    ? { picture: { url: photo }, importedImageUrl: photo }
    : {};

export function importPerson(row: Row, context: ImportContext): Outcome {
  const { email: _, photo, ...fields } = row.fields;
  const email = nameIn(row, "email");
  if (!email && !nameIn(row, "membership.externalId"))
    throw new ImporterError("Nobody Named", "The row has neither an e-mail address nor an id of the person");
  const existing = findPerson(row, context);
  const { community, campaignTemplateId } = context;
  const all = {
    ...fields,
    ...pictureOf(photo, existing),
    ...labelsAfter(row, existing?.labelsIds ?? [], context),
  };
  return context.save(all, existing, (document) => {
    const { profileId = "" } = findOrCreatePersonProfile(
      { email, accountId: community.accountId, communityId: community._id },
      { ...document, ...(campaignTemplateId && { _templateId: campaignTemplateId }) },
    );
    return profileId;
  });
}
