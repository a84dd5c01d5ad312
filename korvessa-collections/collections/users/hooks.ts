import { createLoginToken } from "korvessa-platform/accounts/login-tokens";
import type { NewDocument } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, Modifier } from "korvessa-platform/documents/types";
import { MethodError, VALIDATION_ERROR } from "korvessa-platform/errors";
import { randomId } from "korvessa-platform/random";
import { setting } from "korvessa-platform/settings";
import type Community from "korvessa-collections/models/communities/community";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { LOGIN_QR_CODE_SECRET } from "korvessa-utilities/constants/crypto";
import { formatAuthorizedUrl } from "korvessa-utilities/lib/accounts/authenticated-url";
import generateUserName from "korvessa-utilities/lib/accounts/generate-user-name";
import { getEmailAddress } from "korvessa-utilities/lib/accounts/users";
import { updateQrCodeUrl as requestQrCode } from "korvessa-utilities/lib/ddp/remote/generate-qr-code";
import { encryptAes } from "korvessa-vendor/crypto";

const collectionName = COLLECTIONS_NAMES.USERS;

/** Two users with one address could neither of them sign in. */
function requireOwnAddresses({ _id, accountId }: Document | NewDocument, addresses: readonly string[]): void {
  const given = addresses.map((address) => address.trim().toLowerCase());
  const others = { accountId, "emails.address": { $in: given }, _id: { $ne: _id } };
  if (getCollection(collectionName).table.count({ selector: others, limit: 1 }) > 0)
    throw new MethodError(VALIDATION_ERROR, "There already exists a user with the specified email address");
}

/** Users sign in by a name that is made of their first address and their account. Supervisors have no account. */
export function beforeInsert(user: NewDocument): NewDocument {
  const { accountId } = user;
  if (typeof accountId !== "string") return user;
  const address = getEmailAddress(user);
  const addresses = addressesIn(user["emails"]);
  if (addresses.length > 0) requireOwnAddresses(user, addresses);
  return { ...user, username: generateUserName(address ?? randomId(), accountId) };
}

/** The code on a user's badge, by which others find them. */
export const updateQrCodeUrl = (userId: string): void =>
  requestQrCode({ _id: userId, content: userId, collectionName });

const addressesIn = (emails: unknown): string[] =>
  Array.isArray(emails) ? emails.flatMap((email) => textOf(email, "address") ?? []) : [];

/** The addresses that a change gives to users, the one to sign in with first. */
export function givenAddresses({ $set }: Modifier): string[] {
  const addresses = addressesIn(memberOf($set, "emails"));
  return addresses.length > 0 ? addresses : addressesIn([memberOf($set, "email")]);
}

/** Others know a user by the hash of their first address. */
export function beforeUpdate(user: Document, addresses: readonly string[]): void {
  const present = addressesIn(user["emails"]).map((address) => address.toLowerCase());
  const [first = ""] = addresses;
  const further = addresses.filter((address) => !present.includes(address.toLowerCase()));
  if (further.length > 0) requireOwnAddresses(user, further);
  if (present[0] !== first.toLowerCase())
    getCollection(COLLECTIONS_NAMES.PEOPLE).updateEmailHash(user._id, first);
}

export function afterUpdate(user: Document): void {
  const { _id, accountId, username, qrCodeUrl } = user;
  if (!qrCodeUrl) updateQrCodeUrl(_id);
  const address = getEmailAddress(user);
  if (!address || typeof accountId !== "string") return;
  const name = generateUserName(address, accountId);
  if (name !== username)
    getCollection(collectionName).update(_id, { $set: { username: name } }, { noHooks: true });
}

/** The code with which a user signs in on their phone. Only who has the server's key can read it. */
export function updateLoginQrCodeUrl(community: Community, userId: string): void {
  const host = community.appHost();
  if (!host || !LOGIN_QR_CODE_SECRET || setting("disableQrCodeGeneration")) return;
  const login = createLoginToken(userId);
  const content = encryptAes(formatAuthorizedUrl(host, login), LOGIN_QR_CODE_SECRET);
  const $set = { loginQrCodeExpiresAt: login.tokenExpires };
  getCollection(collectionName).update(userId, { $set }, { noHooks: true });
  requestQrCode({ _id: userId, content, collectionName, field: "loginQrCode" });
}
