import { type LastImport, lastImports } from "korvessa-collections/collections/data-import/last-imports";
import { findNamed } from "korvessa-collections/collections/users/claims";
import type Profile from "korvessa-collections/models/people/profile";
import {
  calledHere,
  formerOf,
  hasSameWords,
  isNamedAlike,
  isRespelt,
  namesHere,
} from "korvessa-importer/server/import/alike";
import type { ImportContext } from "korvessa-importer/server/import/context";
import {
  digest,
  digestValues,
  findFormerOwners,
  forget,
  held,
  isOfAnother,
  keyOf,
  type Memory,
  noteFormerOwner,
  recall,
  saidBefore,
} from "korvessa-importer/server/import/last-import";
import { hasSameName, idsOf, isFeed } from "korvessa-importer/server/import/other-ids";
import { nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { goOnBySecondId, secondIdOf } from "korvessa-importer/server/import/second-ids";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isEmpty, pick, uniq } from "korvessa-vendor/lodash";

/*
 * A ticket passes from one person to another: then the outside system has somebody else by its id. Only the list that has
 * brought the one by it can say so: in another list the number may be somebody else's by chance.
 */

const { MEETINGS_MEMBERSHIPS, ORGANIZATIONS_MEMBERSHIPS, PEOPLE, PEOPLE_PROFILES, USERS } = COLLECTIONS_NAMES;

const idIn = (row: Row): string | undefined => nameIn(row, "membership.externalId");

/** Whether a row says something else of these fields than its list has before. A missing column says nothing. */
function isSaidAnew(row: Row, { values }: Pick<Memory, "values">, ...fields: readonly string[]): boolean {
  const said = digestValues({ ...row, fields: pick(row.fields, fields) });
  return isEmpty(said)
    ? fields.some((field) => values[field] && row.emptied.includes(field))
    : fields.some((field) => said[field] !== undefined && said[field] !== values[field]?.[0]);
}

const NAMES = ["firstName", "lastName"];

/**
 * Whether a row has another address than its list has told before, and no name that it has told. Who comes without an
 * address may be a placeholder: whoever it turns out to be has its places.
 */
function isAnothers(row: Row, known: Pick<Memory, "values">): boolean {
  const said = digestValues(row);
  // First and last names may have been swapped.
  const told = NAMES.map((name) => known.values[name]?.[0]);
  const isSame = (name: string): boolean => said[name] !== undefined && told.includes(said[name]);
  const isMoved = known.values["email"] !== undefined && isSaidAnew(row, known, "email");
  return isMoved && isSaidAnew(row, known, ...NAMES) && !NAMES.some(isSame);
}

/** By what somebody is compared: a name that another list has given them here since may be that of the next one. */
function selfOf(profile: Profile, { values, others }: Memory): object {
  const isNamedByOthers = ["firstName", "lastName"].some((field) => {
    const here = held(profile, field);
    return values[field]?.[1] !== here && others.some((other) => other.values[field]?.[1] === here);
  });
  if (!isNamedByOthers) return profile;
  const { _id, personId } = profile;
  const all = getCollection(PEOPLE_PROFILES).find({ personId, removedAt: null }).fetch();
  return all.find((other) => other._id !== _id && namesHere(other).length > 0) ?? { personId };
}

/**
 * Whether a row names somebody as they are called here or in its list. Surnames change, and those of one family or office can
 * share an address: first names tell them apart.
 */
function isCalledSo(row: Row, profile: Profile, context: ImportContext): boolean {
  const first = { ...row, fields: pick(row.fields, "firstName") };
  const isAlike = isNamedAlike(first, profile, context) === true;
  return isAlike || hasSameWords(row, profile) || hasSameName(row, recall(profile, context), false);
}

export const hasSignedIn = ({ personId }: Profile): boolean =>
  getCollection(PEOPLE_PROFILES).findOne({ personId, "membership.firstSignedInAt": { $exists: true } }) !==
  undefined;

/** Whether somebody has a place in a session or at a booth, which another profile of theirs would not have. */
const hasPlaces = ({ personId, communityId }: Profile): boolean =>
  [MEETINGS_MEMBERSHIPS, ORGANIZATIONS_MEMBERSHIPS].some(
    (name) => getCollection(name).findOne({ personId, communityId }) !== undefined,
  );

/**
 * Whether the address of a row belongs to an account of just that name, as from an earlier event. Whoever has had the id was
 * another one with the same surname, or has never signed in with the address that was corrected, and loses nothing.
 */
function isOfOther(row: Row, profile: Profile, context: ImportContext): boolean {
  const { accountId } = context.community;
  const owner = findNamed(nameIn(row, "email"), accountId);
  const person = owner && getCollection(PEOPLE).findOne({ userId: owner._id, accountId });
  if (!person || person._id === profile.personId || !hasSameWords(row, person)) return false;
  const hadAddress = recall(profile, context).values["email"] !== undefined;
  return (hadAddress && !isCalledSo(row, profile, context)) || (!hasSignedIn(profile) && !hasPlaces(profile));
}

/** The row by which somebody goes on being in the event, with another ticket. */
function findOther(id: string, profile: Profile, context: ImportContext): Row | undefined {
  const { emails = [] } = getCollection(USERS).findOne(profile.person()?.userId ?? "") ?? {};
  // They may have another address here than in the list, and another name.
  const { names = [] } = recall(profile, context);
  return uniq([...emails.map(({ address }) => address), ...names])
    .flatMap((name) => (name?.includes("@") ? context.named.byAddress(name.toLowerCase()) : []))
    .find((row) => idIn(row) !== id && isCalledSo(row, profile, context));
}

/** Whether somebody whom a list has by two ids keeps one of them: where both have got the same address, it is still them. */
function hasOtherTicket(row: Row, known: Memory, { named }: ImportContext): boolean {
  const second = secondIdOf(known);
  const addressIn = (one: Row): string | undefined => nameIn(one, "email")?.toLowerCase();
  return second !== undefined && !named.byId(second).some((other) => addressIn(other) === addressIn(row));
}

/**
 * Who has had an id, that of the row, where its list has brought them by it and now means somebody else. Whoever has signed in
 * leaves so by a feed only: an organiser who imports a file reads why it is refused, and can say who it is.
 */
export function formerIn(
  row: Row,
  profile: Profile,
  context: ImportContext,
  id = idIn(row),
): string | undefined {
  const known = recall(profile, context);
  const isTheirs = known._id !== undefined && id !== undefined && idsOf(known).includes(id);
  if (!isTheirs || !isSaidAnew(row, known, "email", ...NAMES)) return undefined;
  // Whoever the list has by another id is not who it has by this one, be they of one family or with one address.
  const isMoved = isSaidAnew(row, known, "email");
  const isThereToo =
    findOther(id, profile, context) !== undefined ||
    (isMoved && hasOtherTicket(row, known, context) && !isRespelt(row, profile));
  if (isThereToo && !isCalledSo(row, profile, context)) return calledHere(profile);
  if (!isMoved) return undefined;
  if (hasSignedIn(profile) && !isFeed(context) && !isThereToo) return undefined;
  const self = selfOf(profile, known);
  const former = isAnothers(row, known) && !isRespelt(row, self) ? formerOf(row, self, context) : undefined;
  return former ?? (isOfOther(row, profile, context) ? calledHere(profile) : undefined);
}

/**
 * Whether the present id of somebody whom a row names by another one is no longer theirs: the list that has brought them by it
 * has only others by it, or nobody.
 */
export function hasLostId(row: Row, profile: Profile, context: ImportContext): boolean {
  if (!isCalledSo(row, profile, context)) return false;
  const { named, removals } = context;
  const present = profile.membership.externalId;
  if (!present) return true;
  const rows = named.byId(present);
  if (rows.length > 0) return rows.every((other) => formerIn(other, profile, context) !== undefined);
  const isOfList = idsOf(recall(profile, context)).includes(present);
  return isOfList && named.isWhole && !removals.hasSeveralIds;
}

/** Whether somebody leaves the event by a row of their list that has their id for somebody else. */
export function isLeavingBy(row: Row, known: LastImport, context: ImportContext): boolean {
  // Many may get their addresses at once, and accounts that they have from an earlier event.
  if (context.kind !== "people" || !isAnothers(row, known)) return false;
  const profile = getCollection(PEOPLE_PROFILES).findOne({ _id: known.recordId, removedAt: null });
  return (
    profile !== undefined &&
    formerIn(row, profile, context) !== undefined &&
    !findOther(idIn(row) ?? "", profile, context)
  );
}

/** An outside list decides nothing over those who look after events. */
function requireNoOffice({ personId }: Profile, former: string): void {
  const all = getCollection(PEOPLE_PROFILES).find({ personId }).fetch();
  if (
    all.some(
      ({ membership: { isAdmin, isKorvessaAdmin, isEventStaff } }) =>
        isAdmin || isKorvessaAdmin || isEventStaff,
    )
  )
    throw new ImporterError(
      "Holds An Office",
      `An import takes no ticket from ${former}, who administers events or is event staff. First take that from them with update-event.`,
    );
}

/** Whose ticket a row has, and whether they have left the event by it. */
export type Former = Readonly<{ name: string; isGone: boolean }>;

/**
 * Makes a ticket free that has passed on. Who has had it leaves as if they had cancelled, unless they have another one:
 * then their own row finds them by their address.
 */
export function makeRoom(row: Row, profile: Profile, context: ImportContext): Former | undefined {
  const id = idIn(row);
  const name = formerIn(row, profile, context);
  if (!id || name === undefined || profile.membership.externalId !== id) return undefined;
  if (context.named.byId(id).some((other) => formerIn(other, profile, context) === undefined))
    throw new ImporterError("Shared Id", `Another row has the id ${id} for ${name}`);
  requireNoOffice(profile, name);
  const profiles = getCollection(PEOPLE_PROFILES);
  const { _id, communityId } = profile;
  const other = findOther(id, profile, context);
  noteFormerOwner({ ...recall(profile, context), key: keyOf(row, context) }, context);
  if (other) {
    profiles.update({ _id, communityId }, { $unset: { "membership.externalId": "" } }, { communityId });
    const known = recall(profile, context);
    if (known._id !== undefined) lastImports.update(known._id, { $set: { key: keyOf(other, context) } });
    return { name, isGone: false };
  }
  if (goOnBySecondId(profile, context)) return { name, isGone: false };
  if (profiles.remove({ _id, communityId }) > 0) forget(_id, context);
  return { name, isGone: true };
}

/** Whether a row names somebody as one of several lists does, by their address or their name. */
function isNamedBy(row: Row, lists: readonly LastImport[]): boolean {
  const email = nameIn(row, "email")?.toLowerCase();
  const names = email ? [email, digest(email)] : [];
  return lists.some(
    (known) =>
      names.some((name) => known.names?.includes(name)) || hasSameName(row, known, email !== undefined),
  );
}

/** Whether a list still gives an id to whom it was before another list has passed it on. */
export function isOutdated(row: Row, profile: Profile, context: ImportContext): boolean {
  const id = idIn(row);
  const known = recall(profile, context);
  if (!id || profile.membership.externalId !== id || idsOf(known).includes(id)) return false;
  const isSaidOfOthers = saidBefore(row, context).some(
    (before) => before.recordId !== profile._id && !isOfAnother(row, before),
  );
  return (
    (isSaidOfOthers || isNamedBy(row, findFormerOwners(row, context))) &&
    // They may have another name and address here than in the lists.
    !isNamedBy(row, known.others) &&
    formerOf(row, profile, context) !== undefined
  );
}
