import { scopePhoto, updateUser } from "korvessa-api/api/people/methods/helpers";
import { editableByMembers } from "korvessa-api/utils/access/editable";
import { scoped, updatable } from "korvessa-api/utils/methods";
import loggingEnabled from "korvessa-api/utils/methods/logging-enabled";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { type Fields, isFields } from "korvessa-platform/ejson";
import peopleUpdateSchema from "korvessa-schema/api/people/update";
import type essentials from "korvessa-schema/models/people/essentials";
import profileSchema from "korvessa-schema/models/people/profile";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { omit, pickBy } from "korvessa-vendor/lodash";

/** What a member says of themselves in every community. The community's own fields come to it. */
const OWN_FIELDS: Readonly<Record<keyof DocumentOf<typeof essentials> | "picture", boolean>> = {
  firstName: true,
  normalizedFirstName: false,
  lastName: true,
  normalizedLastName: false,
  credentials: true,
  gender: true,
  picture: true,
  signUpAccessCode: false,
};

/**
 * Of how they take part they decide whether they are in the lists, and what they are told. Where they say neither
 * there is no membership to write: an empty one would take the place of all that they have.
 */
function ownMembership({ isVisible, _isHidden, communicationPreferences }: Readonly<Fields>): Fields {
  // Said this way it leaves those in the lists who cannot be hidden.
  const isHidden = _isHidden ?? (typeof isVisible === "boolean" ? !isVisible : undefined);
  const kept = {
    ...(isHidden !== undefined && { _isHidden: isHidden }),
    ...(communicationPreferences !== undefined && { communicationPreferences }),
  };
  return Object.keys(kept).length > 0 ? { membership: kept } : {};
}

const ownProfile = step((call, { selector, changes }, next) => {
  const { communityId, isSimulation } = call;
  const given = memberOf(changes, "profile");
  const { photo, membership, ...fields } = isFields(given) ? given : {};
  const profile = { ...fields, ...(photo !== undefined && { picture: photo }) };
  const kept = isFields(membership) ? ownMembership(membership) : {};
  if (isSimulation || !communityId)
    return next?.({
      selector,
      changes: { profile: { ...omit(profile, "points"), ...kept } },
    });
  const collectionName = COLLECTIONS_NAMES.PEOPLE_PROFILES;
  const personId = textOf(selector, "_id");
  const present = getCollection(collectionName).findOne({ personId, communityId });
  const chosen = editableByMembers(profile, {
    collectionName,
    communityId,
    schema: profileSchema,
    fields: Object.keys(pickBy(OWN_FIELDS)),
    labelsIds: present?.labelsIds,
  });
  return next?.({ selector, changes: { profile: { ...chosen, ...kept } } });
});

/** Changes somebody's profile in the community, and the addresses with which they sign in. */
const update = new ValidatedMethod<DocumentOf<typeof peopleUpdateSchema>, number | Promise<number>>({
  name: "person.update",
  schema: peopleUpdateSchema,
  authorizable: { extractors: { getPersonId: ({ selector }) => selector } },
  mixins: [
    updatable(COLLECTIONS_NAMES.PEOPLE_PROFILES, "profile", {
      selectorFilter: ({ _id }) => ({ personId: _id }),
      flatten: ["membership"],
      validateRequiredDynamicAttributes: true,
    }),
    ownProfile,
    scopePhoto,
    updateUser,
    scoped,
    loggingEnabled,
  ],
});

export default update;
