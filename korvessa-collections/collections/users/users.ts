/*
 * Builds the collection of users from a stack of mixins and adds what is special to users. Inserts
 * and updates pass through the overridden hooks, which run the steps of `userHooks` beside those
 * of the mixins; the two update hooks find their users by the ids in the write context. Lookups by
 * address trim and lower-case their input and stay within one account. New users go through
 * `create` to the platform's `createUser`, with a password only in its stored form.
 */
import {
  createLoginToken,
  type LoginToken,
  type LoginTokenOptions,
} from "korvessa-platform/accounts/login-tokens";
import { type GivenPassword, hashPassword, type StoredPassword } from "korvessa-platform/accounts/passwords";
import { createUser } from "korvessa-platform/accounts/users";
import type { FindOptions, NewDocument } from "korvessa-platform/collection/collection";
import type { Cursor } from "korvessa-platform/collection/cursor";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, FieldChoice, Modifier, Selector } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, {
  type WriteContext,
  type AfterInsert,
  type AfterUpdate,
  type BeforeInsert,
  type BeforeUpdate,
} from "korvessa-collections/collections/mixins/hooks";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import * as userHooks from "korvessa-collections/collections/users/hooks";
import { findKorvessaAdmin } from "korvessa-collections/collections/users/korvessa-admin";
import { findOrCreatePersonProfile } from "korvessa-collections/collections/users/sign-up";
import { mix } from "korvessa-collections/helpers/mix";
import type Person from "korvessa-collections/models/people/person";
import User from "korvessa-collections/models/users/user";
import * as usersQueries from "korvessa-collections/query-builders/users";
import adminSchema from "korvessa-schema/models/users/admin";
import userSchema from "korvessa-schema/models/users/user";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";
import type { FilterType, TermsFor } from "korvessa-utilities/lib/query-builder/query-set";

export { USER_FIELD_RESTRICTIONS } from "korvessa-collections/query-builders/users/field-restrictions";

type NewUser = Readonly<{
  accountId: string;
  email?: string | null | undefined;
  isSample?: boolean | undefined;
}>;

/** Who can sign in, once in each account. */
class UsersCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.USERS,
    schema: userSchema,
    kinds: [
      [{ isSupervisor: true }, adminSchema],
      [{}, userSchema],
    ],
    record: User,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  sampleable,
  redisNamespaceble,
  queryable2(usersQueries),
) {
  /**
   * The mixins go first, so `userHooks` sees the document as they leave it and has the last word
   * on what is returned.
   */
  override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
    return userHooks.beforeInsert(super.beforeInsert(given, options, context));
  }

  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    userHooks.updateQrCodeUrl(id);
    super.afterInsert(id, document, options, context);
  }

  override beforeUpdate(...[selector, modifier, options, context]: BeforeUpdate): Modifier {
    const addresses = isServer ? userHooks.givenAddresses(modifier) : [];
    // An update that gives no addresses is spared the query, and so is code off the server, where
    // the list is empty. An exception from `userHooks` ends the call before the mixins' steps run.
    if (addresses.length > 0)
      for (const user of this.#changed(context)) userHooks.beforeUpdate(user, addresses);
    return super.beforeUpdate(selector, modifier, options, context);
  }

  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    // Goes by the ids in the context, not by `selector`: once a write has changed a field that the
    // selector names, the same users may no longer match it.
    if (isServer) this.#changed(context).forEach(userHooks.afterUpdate);
    super.afterUpdate(selector, modifier, options, result, context);
  }

  /**
   * A context without `changedIds` counts as an empty list, and `$in` with an empty list matches
   * nothing, so the hooks then have no users to work on.
   */
  #changed({ changedIds = [] }: WriteContext): Document[] {
    return this.table.find({ selector: { _id: { $in: changedIds } } });
  }

  /** Credentials stay behind, unless the option `skipRestrictedFields` or a choice of fields asks for them. */
  override findBy<Type extends FilterType<typeof usersQueries>>(
    filterType: Type,
    terms: TermsFor<typeof usersQueries, Type> & Terms,
    { skipRestrictedFields, ...options }: FindOptions = {},
  ): Cursor<User> {
    // The caller's options are spread last, so a choice of fields wins over the empty one:
    // `skipRestrictedFields` with `fields: { _id: 1 }` still asks for `_id` alone. The flag itself
    // is not passed on.
    return super.findBy(filterType, terms, skipRestrictedFields ? { fields: {}, ...options } : options);
  }

  /**
   * Compares exactly with the trimmed, lower-case form, so an address has to be stored in lower
   * case to be found. A missing one gives undefined without a query.
   */
  findOneByEmail(address: string | null | undefined, accountId: string): User | undefined {
    if (!address) return undefined;
    return this.findOne({ accountId, "emails.address": address.trim().toLowerCase() });
  }

  /** Those people of an account who are registered with one of the addresses. */
  getPeopleByEmails(addresses: readonly string[], accountId: string, fields?: FieldChoice): Person[] {
    const given = addresses.map((address) => address.trim().toLowerCase());
    const users = this.table.find({
      selector: { accountId, "emails.address": { $in: given } },
      fields: { _id: 1 },
    });
    // People point to users through `userId`, hence the two steps. When no user matches, the list
    // is empty and so is the answer.
    const userId = { $in: users.map(({ _id }) => _id) };
    return getCollection(COLLECTIONS_NAMES.PEOPLE).find({ accountId, userId }, { fields }).fetch();
  }

  /** A user without an address can only sign in by a link. */
  create({ accountId, email, isSample = false }: NewUser, password?: StoredPassword): string {
    // An absent email is left out instead of being passed as null: `{ accountId, email: null }`
    // arrives as `accountId` and `isSample: false` only.
    return createUser({ accountId, isSample, ...(email && { email }) }, password);
  }

  /**
   * Takes the password out of the other fields and hashes it first, as `create` is synchronous and
   * accepts only the stored form. Without a password nothing is hashed.
   */
  async asyncCreate({
    password,
    ...user
  }: NewUser & Readonly<{ password?: GivenPassword }>): Promise<string> {
    return this.create(user, password === undefined ? undefined : await hashPassword(password));
  }

  /** A token that signs the user in, for a link that only they get. Some accounts want each of these to work once. */
  createLoginToken(userId: string, options: Omit<LoginTokenOptions, "isSingleUse"> = {}): LoginToken {
    const accountId = this.findOne(userId, { fields: { accountId: 1 } })?.accountId;
    const account = getCollection(COLLECTIONS_NAMES.ACCOUNTS).findOne(accountId);
    // Set after the spread, so the account's setting overrides whatever `options` holds. Only an
    // exact `true` makes the token single-use; an account that is not found gives false.
    return createLoginToken(userId, { ...options, isSingleUse: account?.disallowAuthTokenReuse === true });
  }

  updateQrCodeUrl(userId: string): void {
    userHooks.updateQrCodeUrl(userId);
  }

  /** Every update runs the hooks; this name says that somebody relies on it. */
  updateWithHooks(selector: Selector | string, modifier: Modifier): number {
    return this.update(selector, modifier);
  }

  readonly findOrCreatePersonProfile = findOrCreatePersonProfile;
  readonly findKorvessaAdmin = findKorvessaAdmin;
}

/**
 * Types only: ties the key `users` of the registry to this class.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    users: UsersCollection;
  }
}

const Users = builder(UsersCollection, COLLECTIONS_NAMES.USERS);

export default Users;
