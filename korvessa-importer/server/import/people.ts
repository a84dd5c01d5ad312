import { opensMore } from "korvessa-collections/collections/permissions/label-rights";
import {
  addressWord,
  findCalled,
  lastImports,
} from "korvessa-collections/collections/data-import/last-imports";
import { endClaim, findNamed } from "korvessa-collections/collections/users/claims";
import { updateLoginQrCodeUrl } from "korvessa-collections/collections/users/hooks";
import { type Gain, registerKnown, registerListed } from "korvessa-collections/collections/users/owner";
import { findOrCreatePersonProfile } from "korvessa-collections/collections/users/sign-up";
import {
  calledHere,
  canBecome,
  hasCome,
  holdsOffice,
  isUsed,
} from "korvessa-importer/server/import/can-become";
import type { ImportContext, Outcome } from "korvessa-importer/server/import/context";
import { FULL_NAME } from "korvessa-importer/server/import/full-name";
import { textsAfter } from "korvessa-importer/server/import/lists";
import type { News } from "korvessa-importer/server/import/last-import";
import { labelsAfter, nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { type Finder, findMeant, hasNameOf } from "korvessa-importer/server/import/whom";
import { addressIn, isOther } from "korvessa-importer/server/import/words";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { endSessions } from "korvessa-platform/accounts/login-tokens";
import { noteNewAddresses } from "korvessa-platform/accounts/owner";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import type Profile from "korvessa-collections/models/people/profile";
import { textOf, textsIn } from "korvessa-utilities/common/operation";
import { attempt, difference, omit, uniqBy } from "korvessa-vendor/lodash";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MEETINGS_MEMBERSHIPS, MEETINGS_ROLES, PASSWORD_RESET_TOKENS, PEOPLE, PEOPLE_PROFILES, USERS } =
  COLLECTIONS_NAMES;

const findHere = (
  selector: object,
  { community: { _id: communityId } }: ImportContext,
): Profile | undefined =>
  getCollection(PEOPLE_PROFILES).findOne({ ...selector, communityId, removedAt: null });

/** Whoever signs in with an address in the account of the event, if that names them. */
function findPersonOf(email: string | undefined, { community: { accountId } }: ImportContext) {
  const user = findNamed(email, accountId);
  return user && getCollection(PEOPLE).findOne({ userId: user._id, accountId });
}

/** By the address that they have here, or that any list has for them; of several only the one of the same name. */
function findByAddress(row: Row, context: ImportContext): Profile | undefined {
  const email = addressIn(row);
  if (!email) return undefined;
  const person = findPersonOf(email, context);
  const owner = person && findHere({ personId: person._id }, context);
  const listed = findCalled({ words: addressWord(email) }, context.community._id, context.kind);
  const others = listed.flatMap(({ recordId }) => findHere({ _id: recordId }, context) ?? []);
  const all = uniqBy([...(owner ? [owner] : []), ...others], "_id");
  return all.length > 1
    ? (all.find((one) => hasNameOf(row, one)) ?? (hasName(row) ? undefined : owner))
    : all[0];
}

const hasName = ({ fields }: Row): boolean => Boolean(fields["firstName"] ?? fields["lastName"]);

const FINDER: Finder<Profile> = {
  get: (_id, context) => findHere({ _id }, context),
  withId: (id, { community: { _id: communityId } }) =>
    getCollection(PEOPLE_PROFILES)
      .find({ "membership.externalId": id, communityId, removedAt: null })
      .fetch(),
  called: findByAddress,
  canMean: canBecome,
  canMeanById: (row, profile, context) =>
    hasNameOf(row, profile) || (!addressIn(row) && canBecome(row, profile, context)),
};

/** Who a row is about, if they are in the event. */
export const findPerson = (row: Row, context: ImportContext): Profile | undefined =>
  findMeant(row, FINDER, context);

const KEEPS_ADDRESS =
  'They sign in with another address, and keep it. The settings { "overwriteSettings": { "E-mail": true } } of --with change it, where a list has brought it';

/**
 * Whether a list may give somebody who has used their account another address: in the place of one that a list has brought, and
 * to nobody who looks after an event, which an outside system could take over so.
 */
function mayReplace(
  row: Row,
  { _id, personId, ...profile }: Profile,
  present: string,
  context: ImportContext,
) {
  const all = getCollection(PEOPLE_PROFILES).find({ personId, removedAt: null }).fetch();
  return (
    context.overwrites("email") &&
    hasNameOf(row, profile) === true &&
    !all.some(holdsOffice) &&
    lastImports.findOne({ recordId: _id, address: addressWord(present) }) !== undefined
  );
}

/** Whose an address is that a row gives to somebody else; nothing when it is free. */
function ownerOf(email: string, userId: string | undefined, context: ImportContext): string | undefined {
  const user = findNamed(email, context.community.accountId);
  if (!user || user._id === userId) return undefined;
  const personId = findPersonOf(email, context)?._id;
  const owner = personId && getCollection(PEOPLE_PROFILES).findOne({ personId, removedAt: null });
  return owner ? calledHere(owner) : "somebody else";
}

export const TAKEN = " is the address of ";

const describeTaken = (email: string, owner: string, hasAnother: boolean): string =>
  `${email}${TAKEN}${owner}${hasAnother ? "" : ": they cannot sign in"}`;

/** What a row does with the address of an account, and what is to be said of it. */
type Address = Readonly<{
  /** The one that it has by the row, or had before. */
  own?: string;
  isNew?: boolean;
  isWaiting?: boolean;
  notes?: readonly string[];
}>;

/** Whatever has gone to an address that somebody has no longer opens their account no more. */
function endLinks(userId: string): void {
  endSessions(userId);
  getCollection(PASSWORD_RESET_TOKENS).endAll(userId);
}

/** Makes an address free with which nobody has come yet, where the list has another one for whoever has it. */
function freeAddress(email: string, context: ImportContext): void {
  const person = findPersonOf(email, context);
  const owner = person && findHere({ personId: person._id }, context);
  if (!owner || !person.userId || hasCome(owner)) return;
  const notes = lastImports.find({ recordId: owner._id, source: context.source }).fetch();
  const addresses = notes.flatMap(({ key, words }) => {
    const call = context.sheet.find(key);
    return call && !isOther(call.words, words) ? (addressIn(call.row) ?? []) : [];
  });
  /** Whether they can have another one in its place: else they could not sign in any more. */
  const canHave = (address: string): boolean => {
    const other = findPersonOf(address, context);
    const profile = other && getCollection(PEOPLE_PROFILES).findOne({ personId: other._id, removedAt: null });
    return RegEx.Email.test(address) && !(profile && hasCome(profile));
  };
  if (addresses.includes(email) || !addresses.some(canHave)) return;
  // Nobody signs in by the name of an address that is somebody else's. What waits for its owner stays, and goes on with the next one.
  getCollection(USERS).update(person.userId, { $set: { emails: [] }, $unset: { username: "" } });
  endLinks(person.userId);
}

/** Gives somebody the address of a row, unless they keep theirs, or it is somebody else's until now. */
function bringAddress({ row, told, before }: News, profile: Profile, context: ImportContext): Address {
  const email = addressIn(told);
  const users = getCollection(USERS);
  const user = users.findOne(profile.person()?.userId);
  if (!email || !user) return {};
  const addresses = (user.emails ?? []).map(({ address }) => address);
  if (addresses.includes(email)) return { own: email };
  const [present] = addresses;
  // Until the list has another one for them, members have the one that they have chosen.
  if (present && !addressIn(row) && before.address !== addressWord(present)) return {};
  // Who is called the same and has never come loses nothing by a corrected address.
  const isFixed = hasNameOf(told, profile) ? hasCome(profile) : isUsed(profile);
  if (present && isFixed && !mayReplace(told, profile, present, context)) return { notes: [KEEPS_ADDRESS] };
  freeAddress(email, context);
  const owner = ownerOf(email, user._id, context);
  if (owner) return { isWaiting: true, notes: [describeTaken(email, owner, Boolean(present))] };
  const { community } = context;
  endClaim(email, community.accountId);
  users.update(user._id, { $set: { emails: [{ address: email, verified: false }] } });
  // Links that went to the wrong address sign nobody in any more.
  endLinks(user._id);
  // Who has a password from before may have chosen the address themselves, at the outside system.
  noteNewAddresses(user._id, addresses, [email]);
  updateLoginQrCodeUrl(community, user._id);
  return { own: email, isNew: true };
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
  { told, before }: News,
  existing: Profile | undefined,
  { written }: Outcome,
  { community }: ImportContext,
): Gain | undefined {
  if (told.fields["membership.isEventStaff"] === true && !existing?.membership.isEventStaff) return "role";
  const newLabels = difference(textsIn(written?.["labelsIds"]), existing?.labelsIds ?? []);
  if (newLabels.some((id) => opensMore(id, community._id))) return "role";
  if (!existing) return "membership";
  // Who is known by an id was not found by an address that they may have chosen.
  return before._id !== undefined && nameIn(told, "membership.externalId") ? undefined : "name";
}

/**
 * The address with which somebody new comes: not with one that is somebody else's here, or with whose account somebody has come
 * to an earlier event. Colleagues can have one after the other.
 */
function addressOfNew(row: Row, context: ImportContext): Address {
  const email = addressIn(row);
  if (!email) return {};
  const person = findPersonOf(email, context);
  const profiles = person
    ? getCollection(PEOPLE_PROFILES).find({ personId: person._id, removedAt: null }).fetch()
    : [];
  const named = profiles.find((one) => hasNameOf(row, one) !== undefined);
  const isHere = profiles.some(({ communityId }) => communityId === context.community._id);
  const isFree = !named || !hasCome(named) || attempt(canBecome, row, named, context) === true;
  if (!isHere && isFree) return { own: email };
  const owner = ownerOf(email, undefined, context) ?? "somebody else";
  return { isWaiting: true, notes: [describeTaken(email, owner, false)] };
}

export function importPerson(news: News, existing: Profile | undefined, context: ImportContext): Outcome {
  const { row, told, key, cleared, before } = news;
  if (!key)
    throw new ImporterError("Nobody Named", "The row has neither an e-mail address nor an id of the person");
  const { email: _, photo, "person.externalId": __, ...brought } = row.fields;
  // Who has the same whole name here keeps first name and surname as they are, and so does whom the list has had before it was read.
  const isNewlyRead = before._id !== undefined && !FULL_NAME.some((name) => before.values[name]);
  const hasSameName = existing && hasNameOf(told, existing);
  const isCalledSo = told.hasFullName && (hasSameName || (isNewlyRead && hasSameName !== undefined));
  const fields: Fields = isCalledSo ? omit(brought, FULL_NAME) : brought;
  const given = addressIn(row);
  if (given && !RegEx.Email.test(given))
    throw new ImporterError("No Address", `"${given}" is no e-mail address`);
  // Without either nobody could tell who it is, as when an agenda is imported as people.
  if (!existing && !given && !fields["firstName"] && !fields["lastName"])
    throw new ImporterError("No Name", "A new person needs a name or an e-mail address");
  const address = existing ? bringAddress(news, existing, context) : addressOfNew(row, context);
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
      { email: address.own, accountId: community.accountId, communityId: community._id },
      { ...document, ...(campaignTemplateId && { _templateId: campaignTemplateId }) },
      // Else the person would get them from the profile, by a second write.
      { firstName: textOf(document, "firstName"), lastName: textOf(document, "lastName") },
    );
    ({ personId, isNewUser } = member);
    return member.profileId ?? "";
  };
  const saved = context.save(all, existing, add, cleared);
  const gain = gainOf(news, existing, saved, context) ?? (address.isNew ? "name" : undefined);
  if (given && !isNewUser && gain) registerListed(community, personId, given, gain);
  // A row that has named the same address before does not bring it again: it counts where it gives them a role now.
  else if (existing && gain === "role") registerKnown(community, existing.personId);
  const hasNewId = saveOwnId(personId, nameIn(row, "person.externalId"));
  return {
    ...saved,
    how: (hasNewId || address.isNew) && saved.how === "ignored" ? "updated" : saved.how,
    lists: { ...labels.lists, ...texts.lists },
    moves: labels.moves,
    ...(address.own && { address: addressWord(address.own) }),
    ...(address.isNew && { written: { ...saved.written, email: address.own } }),
    isWaiting: address.isWaiting === true,
    notes: address.notes ?? [],
  };
}
