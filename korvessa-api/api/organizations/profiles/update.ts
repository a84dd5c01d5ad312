/*
 * Lets a booth's staff and the event's administrators edit an organisation's profile in the event.
 * Authorisation takes the organisation from the stored profile, not from what was sent. A write is
 * then compared with texts saved in the meantime, loses the fields its caller may not set, and is
 * bound to the caller's event.
 */
import type OrganizationProfile from "korvessa-collections/models/organizations/profile";
import { editableByMembers } from "korvessa-api/utils/access/editable";
import { isAdministrator } from "korvessa-api/utils/access/standing";
import { scoped } from "korvessa-api/utils/methods";
import { forOrganizationStaff } from "korvessa-api/utils/methods/authorizable";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { permissable } from "korvessa-api/utils/methods/permissable";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import type essentials from "korvessa-schema/models/organizations/essentials";
import organizationProfileSchema from "korvessa-schema/models/organizations/profile";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { omit, pickBy } from "korvessa-vendor/lodash";

const collectionName = COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES;

const argumentSchema = schema({
  profile: { type: Object, blackbox: true },
  /** The texts as the caller has read them last. On a slow connection a colleague's may not have arrived yet. */
  basedOn: { type: Object, blackbox: true, optional: true },
}).extend(scopedSchema);

/** Nobody's text goes for one whose author has not read it. */
function requireRead(stored: OrganizationProfile | undefined, given: Fields, basedOn: Fields): void {
  // A field is refused only if it is being written and the stored text differs both from what the
  // caller read and from the new text. With Lifts stored, Cranes read and Hooks given, the call
  // fails; had Lifts been given, both authors agree and it passes. Fields in basedOn that aren't
  // being written are ignored.
  for (const [field, read] of Object.entries(basedOn)) {
    const present = memberOf(stored, field) || "";
    if (field in given && present !== (read || "") && present !== (given[field] || ""))
      throw new MethodError(
        NOT_ALLOWED_ERROR,
        "Somebody else has just saved another text here. Yours is not saved yet: save again to read theirs first.",
      );
  }
}

/**
 * SHOWN_FIELDS needs an entry for each of these names, so a field added to the essentials schema
 * fails the type check until somebody decides whether staff may set it.
 */
type ShownField =
  | keyof DocumentOf<ReturnType<typeof essentials<"name">>>
  | "picture"
  | "photo"
  | "headerBanner";

/** How the organisation presents itself, its staff say. What it has booked, and where it stands, the organisers say. */
const SHOWN_FIELDS: Readonly<Record<ShownField, boolean>> = {
  name: true,
  normalizedName: false,
  description: true,
  picture: true,
  photo: true,
  headerBanner: true,
};

/**
 * Anything but a string finds nothing, which keeps a query object from standing in for an id.
 */
const findProfile = (_id: unknown): OrganizationProfile | undefined =>
  typeof _id === "string" ? collectionHere(collectionName).findOne({ _id }) : undefined;

/**
 * Takes _id out of the fields, since it selects the profile and isn't to be written.
 */
function givenFields(call: MethodInvocation, { _id, ...given }: Readonly<Fields>): Fields {
  const { communityId, personId } = participant(call);
  // A simulation keeps all the given fields; the filters below apply to the real call.
  if (call.isSimulation) return given;
  if (isAdministrator(personId, communityId)) return omit(given, ["organizationId", "roles", "rolesIds"]);
  // pickBy keeps the names marked true, so normalizedName is not among the fields that staff may
  // set.
  return editableByMembers(given, {
    collectionName,
    communityId,
    schema: organizationProfileSchema,
    fields: Object.keys(pickBy(SHOWN_FIELDS)),
    labelsIds: findProfile(_id)?.labelsIds,
  });
}

/** Changes how an organisation presents itself in the event. Answers how many profiles have changed. */
export const organizationsProfilesUpdate = new ValidatedMethod<DocumentOf<typeof argumentSchema>, number>({
  name: "organizations/profile#update",
  schema: argumentSchema,
  isCleaned: true,
  authorizable: (call, { profile }) =>
    forOrganizationStaff(call, { organizationId: findProfile(memberOf(profile, "_id"))?.organizationId }),
  mixins: [
    permissable({
      target: TARGET_ROLES.ORGANIZATION_EDIT,
      can: CRUD.UPDATE,
      group: GROUPS.PAGES,
      getSource() {
        const { communityId, personId } = participant(this);
        return collectionHere(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId, communityId });
      },
    }),
    scoped,
  ],
  run({ profile, basedOn }) {
    const { communityId } = participant(this);
    const given = isFields(profile) ? profile : {};
    // Has to run before the update, which would replace the very text it compares with. Callers
    // that send no basedOn skip the check.
    if (!this.isSimulation && isFields(basedOn)) requireRead(findProfile(given["_id"]), given, basedOn);
    // communityId comes last so that it overrides one among the given fields.
    const $set = { ...givenFields(this, given), communityId };
    // The event is part of the selector as well, so the id of a profile in another event matches
    // nothing.
    return collectionHere(collectionName).update({ _id: given["_id"], communityId }, { $set });
  },
});
