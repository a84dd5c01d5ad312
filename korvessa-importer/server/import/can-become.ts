import { addressWord, lastImports } from "korvessa-collections/collections/data-import/last-imports";
import { findNamed } from "korvessa-collections/collections/users/claims";
import type Profile from "korvessa-collections/models/people/profile";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { digestValues, idIn, isInOtherRow, keyOf, recall } from "korvessa-importer/server/import/last-import";
import { partOf } from "korvessa-importer/server/import/parts";
import type { Row } from "korvessa-importer/server/import/row";
import { hasNameOf } from "korvessa-importer/server/import/whom";
import {
  addressIn,
  hasNameInCommon,
  namesHere,
  namesIn,
  nameWord,
  readWords,
  wordsIn,
} from "korvessa-importer/server/import/words";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { LEADS, MEETINGS, MEETINGS_MEMBERSHIPS, MESSAGES, PEOPLE, PEOPLE_PROFILES, USERS } = COLLECTIONS_NAMES;

/** The first address with which somebody signs in. */
export const addressOf = (profile: Profile): string | undefined =>
  getCollection(USERS).findOne(profile.person()?.userId ?? "")?.emails?.[0]?.address;

/** What somebody is called here, or else their address. */
export const calledHere = (profile: Profile): string =>
  [profile.firstName, profile.lastName].filter(Boolean).join(" ") ||
  (addressOf(profile) ?? "somebody without a name");

/** Whether an outside list decides nothing over somebody, who looks after an event. */
export const holdsOffice = ({ membership: { isAdmin, isKorvessaAdmin, isEventStaff } }: Profile): boolean =>
  Boolean(isAdmin || isKorvessaAdmin || isEventStaff);

/** Whether somebody has written to them, or asked them for a meeting. */
function isKnownToOthers({ personId }: Profile): boolean {
  if (getCollection(MESSAGES).findOne({ recipientsIds: personId })) return true;
  const memberships = getCollection(MEETINGS_MEMBERSHIPS).find({ personId }).fetch();
  const _id = { $in: memberships.flatMap(({ meetingId }) => meetingId ?? []) };
  return memberships.length > 0 && getCollection(MEETINGS).findOne({ _id, isPrivate: true }) !== undefined;
}

/** Whether somebody was let in, or was scanned at a booth, whose notes are about them. */
const wasThere = ({ personId, membership }: Profile): boolean =>
  Boolean(membership.checkedInEventAt) ||
  getCollection(LEADS).findOne({ personId }) !== undefined ||
  getCollection(MEETINGS_MEMBERSHIPS).findOne({ personId, checkedInAt: { $ne: null } }) !== undefined;

const findAll = ({ personId }: Profile): readonly Profile[] =>
  getCollection(PEOPLE_PROFILES).find({ personId, removedAt: null }).fetch();

/** Whether somebody has signed in anywhere, or holds an office: their account keeps its address. */
export const hasCome = (profile: Profile): boolean =>
  findAll(profile).some((each) => holdsOffice(each) || each.membership.firstSignedInAt);

/** Whether an account is somebody's already: nobody else gets it. */
export const isUsed = (profile: Profile): boolean =>
  hasCome(profile) ||
  findAll(profile).some(({ communityId }) => communityId !== profile.communityId) ||
  wasThere(profile) ||
  partOf(profile) !== undefined ||
  isKnownToOthers(profile);

/** Whether the name and the address of a row are those of another account. */
function isSomebodyElse(
  row: Row,
  { personId }: Profile,
  { community: { accountId } }: ImportContext,
): boolean {
  const user = findNamed(addressIn(row), accountId);
  const person = user && getCollection(PEOPLE).findOne({ userId: user._id, accountId });
  if (!person || person._id === personId) return false;
  const profiles = getCollection(PEOPLE_PROFILES).find({ personId: person._id, removedAt: null }).fetch();
  return [person, ...profiles].some((each) => hasNameOf(row, each));
}

/** Whether a row has the name that its list has had for somebody, whatever they are called here. */
function isCalledSo(row: Row, { _id: recordId }: Profile, { kind, source }: ImportContext): boolean {
  const { name = "" } = readWords(wordsIn(row, kind));
  return lastImports.findOne({ recordId, source, words: name }) !== undefined;
}

/** Whether another row has the same address beside the name that somebody has here, or has had in a list. */
function isNamedInOtherRow(row: Row, profile: Profile, context: ImportContext): boolean {
  const email = addressIn(row);
  if (!email) return false;
  const key = keyOf(row, context);
  const notes = lastImports.find({ recordId: profile._id }).fetch();
  const names = [nameWord(namesHere(profile)), ...notes.map(({ words }) => readWords(words).name)];
  return context.sheet
    .by(addressWord(email))
    .some((call) => call.key !== key && names.includes(readWords(call.words).name));
}

/** Whether a row has a first name or a surname that somebody has here, or had in the list. */
function isCalledAlike(row: Row, profile: Profile, context: ImportContext): boolean {
  const { values } = recall(profile, keyOf(row, context), context);
  const said = digestValues(row);
  const isAsBefore = (name: string): boolean => said[name] !== undefined && said[name] === values[name]?.[0];
  return hasNameInCommon(namesIn(row), namesHere(profile)) || ["firstName", "lastName"].some(isAsBefore);
}

/**
 * Whether a row can mean somebody whom it calls otherwise than they are called here, or than its list has called them. Nobody
 * gets an account that somebody else has used. Throws where the name and the address say different things.
 */
export function canBecome(row: Row, profile: Profile, context: ImportContext): boolean {
  if (isSomebodyElse(row, profile, context)) return false;
  const key = keyOf(row, context);
  if (hasNameOf(row, profile) !== false || isCalledSo(row, profile, context)) return true;
  if (isInOtherRow(profile, key, context) || isNamedInOtherRow(row, profile, context)) return false;
  if (!isUsed(profile) && recall(profile, key, context).others.length === 0) return true;
  const email = addressIn(row);
  const hasAddress =
    !email ||
    email === addressOf(profile)?.toLowerCase() ||
    lastImports.findOne({ recordId: profile._id, words: addressWord(email) }) !== undefined;
  const isAlike = isCalledAlike(row, profile, context);
  // Both say that it is the same person, or neither does.
  if (isAlike === hasAddress) return isAlike;
  const name = calledHere(profile);
  const present = addressOf(profile);
  throw new ImporterError(
    "Other Person",
    isAlike
      ? `Nobody can tell whether this is ${name}, whose address here is ${present ?? "unknown"}. If it is, first import a file with the new name beside that address. If their ticket has passed on, first take them out by a file with --remove.`
      : `${email ?? idIn(key) ?? "This row"} is ${name} here. If it is somebody else, give them an ${email ? "address" : "id"} of their own. If it is the same person, first import a file with one of the new names beside the present other one.`,
  );
}
