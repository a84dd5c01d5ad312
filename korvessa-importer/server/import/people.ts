import { opensMore } from "korvessa-collections/collections/permissions/label-rights";
import { endClaim, findNamed } from "korvessa-collections/collections/users/claims";
import { updateLoginQrCodeUrl } from "korvessa-collections/collections/users/hooks";
import { type Gain, registerKnown, registerListed } from "korvessa-collections/collections/users/owner";
import { findOrCreatePersonProfile } from "korvessa-collections/collections/users/sign-up";
import { formerOf, namesHere } from "korvessa-importer/server/import/alike";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { ImportContext, Outcome } from "korvessa-importer/server/import/context";
import { findKnown, type News, recall } from "korvessa-importer/server/import/last-import";
import { findByOtherId, hasOtherId, idsOf } from "korvessa-importer/server/import/other-ids";
import { formerIn, hasLostId, hasSignedIn } from "korvessa-importer/server/import/passed-ids";
import { findCalled } from "korvessa-importer/server/import/people-finder";
import { textsAfter } from "korvessa-importer/server/import/lists";
import { labelsAfter, nameIn } from "korvessa-importer/server/import/references";
import { findBySecondId } from "korvessa-importer/server/import/second-ids";
import { isSameId } from "korvessa-importer/server/import/removals";
import type { Row } from "korvessa-importer/server/import/row";
import { endSessions } from "korvessa-platform/accounts/login-tokens";
import { noteNewAddresses } from "korvessa-platform/accounts/owner";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import type Profile from "korvessa-collections/models/people/profile";
import { textOf, textsIn } from "korvessa-utilities/common/operation";
import { difference, pick } from "korvessa-vendor/lodash";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MEETINGS_MEMBERSHIPS, MEETINGS_ROLES, PEOPLE, PEOPLE_PROFILES, USERS } = COLLECTIONS_NAMES;

/**
 * Who the row is about, if they are in the community: by the outside system's id, else by their e-mail address. Without an
 * id an address that they had at the last import goes on meaning them. Who has cancelled and registered anew has another
 * id, and maybe another address here. Who has a second id may have got it since.
 */
export function findPerson(row: Row, context: ImportContext): Profile | undefined {
  const { community, removals } = context;
  const profiles = getCollection(PEOPLE_PROFILES);
  const scope = { communityId: community._id, removedAt: null };
  const externalId = nameIn(row, "membership.externalId");
  const email = nameIn(row, "email")?.toLowerCase();
  const byIds = (ids: readonly string[]): Profile | undefined =>
    ids.length > 0 ? profiles.findOne({ "membership.externalId": { $in: ids }, ...scope }) : undefined;
  const byMemory = (meant: string | undefined): Profile | undefined =>
    meant ? profiles.findOne({ _id: meant, ...scope }) : undefined;
  const known = externalId ? byIds([externalId]) : byMemory(findKnown(row, context));
  if (known) return known;
  const user = findNamed(email, community.accountId);
  const person = user && getCollection(PEOPLE).findOne({ userId: user._id, accountId: community.accountId });
  const former = byIds(removals.formerIds.get(email ?? "") ?? []);
  // It may have passed on before it was cancelled.
  const isTheirs = former && formerIn(row, former, context, former.membership.externalId) === undefined;
  return (
    (person && profiles.findOne({ personId: person._id, ...scope })) ??
    (isTheirs ? former : undefined) ??
    (externalId
      ? (byMemory(findByOtherId(row, context)) ?? findBySecondId(row, context))
      : findCalled(email, community))
  );
}

/** Whom a row is about that takes people out: not who has registered anew with the same address. */
export function findRegistered(row: Row, context: ImportContext): Profile | undefined {
  const person = findPerson(row, context);
  const externalId = nameIn(row, "membership.externalId");
  const present = person?.membership.externalId;
  const isOther = externalId && present && !isSameId(externalId, present);
  return person && isOther && !hasOtherId(row, person, context) ? undefined : person;
}

const IF_PASSED = "If their ticket has passed on, first take them out, by a file with --remove.";

/** Why the person keeps the address that they sign in with; nothing when a row may correct it. */
function whyAddressStays(profile: Profile, { told }: News, context: ImportContext): string | undefined {
  const profiles = getCollection(PEOPLE_PROFILES).find({ personId: profile.personId }).fetch();
  const memberships = profiles.map(({ membership }) => membership);
  // An outside system could take over the events that they administer.
  if (
    memberships.some(
      ({ isAdmin, isKorvessaAdmin, isEventStaff }) => isAdmin || isKorvessaAdmin || isEventStaff,
    )
  )
    return "An import changes no address of somebody who administers events.";
  const isElsewhere = ({ _id, removedAt }: Profile): boolean => _id !== profile._id && !removedAt;
  // Here another list may have named them anew already. Who has no name there goes by the one here.
  const named = (other: Profile): Profile => (namesHere(other).length > 0 ? other : profile);
  if (profiles.some((other) => isElsewhere(other) && formerOf(told, named(other), context)))
    return `They are in another event too, which somebody else would enter as them. ${IF_PASSED}`;
  if (context.overwrites("email") || !hasSignedIn(profile)) return undefined;
  return `They have signed in with it. ${IF_PASSED} Else the settings { "overwriteSettings": { "E-mail": true } } of --with change it.`;
}

/** The id by which the list still has somebody whom a row with another id has found by their address. */
export function otherIdOf(row: Row, profile: Profile, context: ImportContext): string | undefined {
  const externalId = nameIn(row, "membership.externalId");
  // Whose ticket has just passed on gets the next one by a row that may follow.
  const present = profile.membership.externalId ?? idsOf(recall(profile, context))[0];
  return externalId &&
    present &&
    !isSameId(externalId, present) &&
    !context.removals.ids.has(present) &&
    !hasOtherId(row, profile, context) &&
    !hasLostId(row, profile, context)
    ? present
    : undefined;
}

/** Without an address a row could give the account of whoever has signed in to the next owner of their ticket. */
function requireOwnName({ row, told }: News, profile: Profile, context: ImportContext): void {
  // A list of surnames alone corrects them.
  const fields = { ...pick(profile, "firstName"), ...told.fields };
  const other = formerOf({ ...told, fields }, profile, context);
  const isKnown = ["firstName", "lastName"].some(
    (name) => told.fields[name] && !Object.hasOwn(row.fields, name),
  );
  if (!other || isKnown || context.overwrites("firstName") || !hasSignedIn(profile)) return;
  throw new ImporterError(
    "Other Name",
    `The person with the id ${profile.membership.externalId} is ${other} here, and has signed in. ${IF_PASSED} Else the settings { "overwriteSettings": { "First name": true } } of --with change it.`,
  );
}

/**
 * Refuses a row by which somebody would become another person, or sign in with another address than they do. Who has
 * come without any, or with a wrong one, gets theirs: then it answers true.
 */
function requireSamePerson(news: News, profile: Profile, context: ImportContext): boolean {
  const { row } = news;
  const { community } = context;
  const present = profile.membership.externalId;
  const email = nameIn(row, "email")?.toLowerCase();
  const users = getCollection(USERS);
  const user = users.findOne(profile.person()?.userId);
  const other = otherIdOf(news.told, profile, context);
  if (other)
    throw new ImporterError(
      "Address Taken",
      `The address ${email ?? user?.emails?.[0]?.address} belongs to the person with the id ${other}`,
    );
  if (!email && user?.emails?.length) requireOwnName(news, profile, context);
  if (!email || !user || user.emails?.some(({ address }) => address === email)) return false;
  const reason = user.emails?.length ? whyAddressStays(profile, news, context) : undefined;
  if (reason)
    throw new ImporterError(
      "Other Address",
      `The person with the id ${present} has another address than ${email}. ${reason}`,
    );
  if (findNamed(email, community.accountId))
    throw new ImporterError(
      "Address Taken",
      `The address ${email} belongs to somebody else than the person with the id ${present}. ${IF_PASSED}`,
    );
  endClaim(email, community.accountId);
  users.update(user._id, { $set: { emails: [{ address: email, verified: false }] } });
  // Links that went to the wrong address sign nobody in any more.
  endSessions(user._id);
  // Who has a password from before may have chosen the address themselves, at the outside system.
  noteNewAddresses(
    user._id,
    (user.emails ?? []).map(({ address }) => address),
    [email],
  );
  updateLoginQrCodeUrl(community, user._id);
  return true;
}

/** A picture that a member has chosen themselves stays until the outside system has another one than before. */
const pictureOf = (photo: unknown, existing: Profile | undefined, context: ImportContext): object =>
  typeof photo === "string" && (photo !== existing?.importedImageUrl || context.overwrites("photo"))
    ? { picture: { url: photo }, importedImageUrl: photo }
    : {};

/** Speakers have the label of their role from the agenda: by it the page of speakers finds them. */
function labelsOfRoles({ personId, communityId, labelsIds = [] }: Profile): readonly string[] {
  const roles = getCollection(MEETINGS_ROLES).find({ communityId, labelId: { $in: [...labelsIds] } });
  const memberships = getCollection(MEETINGS_MEMBERSHIPS);
  return roles
    .fetch()
    .flatMap(({ _id, labelId }) =>
      labelId && memberships.findOne({ personId, communityId, rolesIds: _id }) ? labelId : [],
    );
}

/** By this id the outside system knows the person, not only the registration for one event. */
function saveOwnId(personId: string | undefined, externalId: string | undefined): boolean {
  const people = getCollection(PEOPLE);
  const person = externalId ? people.findOne(personId) : undefined;
  if (!person || person.membership?.externalId === externalId) return false;
  people.update(person._id, { $set: { "membership.externalId": externalId } });
  return true;
}

/** What the address of a row gets by it that may be somebody else's, who has signed up with it. */
function gainOf(
  row: Row,
  existing: Profile | undefined,
  { written }: Outcome,
  context: ImportContext,
): Gain | undefined {
  const { community } = context;
  if (row.fields["membership.isEventStaff"] === true && !existing?.membership.isEventStaff) return "role";
  const newLabels = difference(textsIn(written?.["labelsIds"]), existing?.labelsIds ?? []);
  if (newLabels.some((id) => opensMore(id, community._id))) return "role";
  if (!existing) return "membership";
  // Who is known by an id was not found by an address that they may have chosen.
  const externalId = nameIn(row, "membership.externalId");
  const present = existing.membership.externalId;
  return externalId && (externalId === present || hasOtherId(row, existing, context)) ? undefined : "name";
}

export function importPerson(news: News, existing: Profile | undefined, context: ImportContext): Outcome {
  const { row, key, cleared, before } = news;
  if (!key)
    throw new ImporterError("Nobody Named", "The row has neither an e-mail address nor an id of the person");
  const { email: _, photo, "person.externalId": __, ...fields } = row.fields;
  const email = nameIn(row, "email");
  if (email && !RegEx.Email.test(email))
    throw new ImporterError("No Address", `"${email}" is no e-mail address`);
  // Without either nobody could tell who it is, as when an agenda is imported as people.
  if (!existing && !email && !fields["firstName"] && !fields["lastName"])
    throw new ImporterError("No Name", "A new person needs a name or an e-mail address");
  const hasNewAddress = existing ? requireSamePerson(news, existing, context) : false;
  const { community, campaignTemplateId } = context;
  const labels = labelsAfter(row, { present: existing?.labelsIds, before }, context, () =>
    existing ? labelsOfRoles(existing) : [],
  );
  const texts = textsAfter(row.lists, existing, before, context);
  const all = { ...fields, ...pictureOf(photo, existing, context), ...labels.fields, ...texts.fields };
  let personId = existing?.personId;
  let isNewUser = false;
  const add = (document: Fields): string => {
    const member = findOrCreatePersonProfile(
      { email, accountId: community.accountId, communityId: community._id },
      { ...document, ...(campaignTemplateId && { _templateId: campaignTemplateId }) },
      // Else the person would get them from the profile, by a second write.
      { firstName: textOf(document, "firstName"), lastName: textOf(document, "lastName") },
    );
    ({ personId, isNewUser } = member);
    return member.profileId ?? "";
  };
  const saved = context.save(all, existing, add, cleared);
  const gain = gainOf(row, existing, saved, context) ?? (hasNewAddress ? "name" : undefined);
  if (email && !isNewUser && gain) registerListed(community, personId, email, gain);
  // A row that has named the same address before does not bring it again: it counts where it gives them a role now.
  else if (existing && gain === "role") registerKnown(community, existing.personId);
  const hasNewId = saveOwnId(personId, nameIn(row, "person.externalId"));
  return {
    ...saved,
    how: (hasNewId || hasNewAddress) && saved.how === "ignored" ? "updated" : saved.how,
    lists: { ...labels.lists, ...texts.lists },
    moves: labels.moves,
  };
}
