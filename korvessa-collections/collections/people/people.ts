import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { FieldChoice, Selector } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, { type AfterRemove, type BeforeInsert } from "korvessa-collections/collections/mixins/hooks";
import { methodCacheable } from "korvessa-collections/collections/mixins/method-cacheable";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import virtualAttributes from "korvessa-collections/collections/mixins/virtual/virtual-attributes";
import { mix } from "korvessa-collections/helpers/mix";
import { idKey, lastImports } from "korvessa-collections/collections/data-import/last-imports";
import { hashEmail } from "korvessa-collections/collections/people/email-hash";
import { korvessaAdminRemovalSelector } from "korvessa-collections/collections/people/helpers";
import { forgetUser } from "korvessa-collections/collections/people/removed-person";
import type Community from "korvessa-collections/models/communities/community";
import AnonymousPerson from "korvessa-collections/models/people/anonymous/person";
import Person from "korvessa-collections/models/people/person";
import type Profile from "korvessa-collections/models/people/profile";
import * as peopleQueries from "korvessa-collections/query-builders/people";
import personSchema, { type Person as PersonFields } from "korvessa-schema/models/people/person";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { partition } from "korvessa-vendor/lodash";

type NewPerson = Readonly<{ userId: string; accountId: string }> & Partial<PersonFields>;

/** A number as lists write it that give all of them the same length. */
const withZeros = (number: string): string[] =>
  Array.from({ length: 10 }, (_, zeros) => number.padStart(number.length + zeros + 1, "0"));

/** Everybody who has a user, once in each account. */
class People extends mix(
  stored({
    name: COLLECTIONS_NAMES.PEOPLE,
    schema: personSchema,
    record: Person,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  sampleable,
  redisNamespaceble,
  queryable2(peopleQueries),
  virtualAttributes({ attributes: ["_profile", "_email"] }),
  persistable,
  removable,
  methodCacheable({ ttl: 30_000 }, "findOne"),
) {
  /** The person of this id, else of this user; who has neither is a visitor. */
  findOrAnonymous(
    {
      personId,
      userId,
    }: Readonly<{ personId?: string | null | undefined; userId?: string | null | undefined }>,
    fields?: FieldChoice,
  ): Person | AnonymousPerson {
    const selector = personId ? { _id: personId } : userId ? { userId } : undefined;
    return (selector && this.findOne(selector, { fields })) || new AnonymousPerson();
  }

  /** The id of the user's person in an account, also when several ask for a new one at once. */
  findOrCreate({ userId, accountId, ...fields }: NewPerson): string {
    return atomic(
      () => this.findOne({ userId, accountId })?._id ?? this.insert({ ...fields, userId, accountId }),
    );
  }

  /**
   * Our own badges hold a user's id; those of others an e-mail address, its hash, or the id by which they know somebody. Of
   * two nobody is meant.
   */
  getByQrCode(
    code: string,
    { _id: communityId, accountId }: Pick<Community, "_id" | "accountId">,
  ): Person | undefined {
    if (typeof code !== "string" || code.trim() === "") return undefined;
    const emailHash = code.includes("@") ? hashEmail(code) : code;
    const person = this.findOne({ userId: code, accountId }) ?? this.findOne({ emailHash, accountId });
    if (person) return person;
    const called = this.#findCalled([code], communityId);
    // Spreadsheets drop the zeros before a number, and badges are printed from them.
    const isNumber = called.length === 0 && /^[1-9]\d*$/u.test(code);
    const [owner, ...others] = isNumber ? this.#findCalled(withZeros(code), communityId) : called;
    return others.length === 0 ? owner?.person() : undefined;
  }

  /** Who has one of these ids, here or in a list; else who had it before their ticket changed. */
  #findCalled(ids: readonly string[], communityId: string): readonly Profile[] {
    const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
    const here = { communityId, removedAt: null };
    const notes = lastImports.find({ communityId, kind: "people", key: { $in: ids.map(idKey) } }).fetch();
    const [present, former] = partition(notes, ({ isOff }) => !isOff);
    const owners = profiles.find({ ...here, "membership.externalId": { $in: ids } }).map(({ _id }) => _id);
    const idsOf = (some: typeof notes): string[] => some.map(({ recordId }) => recordId);
    const called = profiles.find({ ...here, _id: { $in: [...owners, ...idsOf(present)] } }).fetch();
    return called.length > 0 ? called : profiles.find({ ...here, _id: { $in: idsOf(former) } }).fetch();
  }

  /** Follows a user's first address. With `force` also where it has not changed, for people without a hash. */
  updateEmailHash(userId: string, email: string, force = false): void {
    const user = getCollection(COLLECTIONS_NAMES.USERS).findOne(userId, { fields: { emails: 1 } });
    const present = user?.emails?.[0]?.address;
    if (!force && present?.toLowerCase() === email.toLowerCase()) return;
    this.update({ userId }, { $set: { emailHash: hashEmail(email) } }, { multi: true, noHooks: true });
  }

  isAdminOrKorvessaAdmin(
    personId: string | null | undefined,
    communityId: string | null | undefined,
  ): boolean {
    if (!personId || !communityId) return false;
    const selector = { personId, communityId, removedAt: null };
    const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
    const { membership } = profiles.findOne(selector, { fields: { membership: 1 } }) ?? {};
    return Boolean(membership?.isAdmin || membership?.isKorvessaAdmin);
  }

  /** An address that comes with a new person is not kept here, only its hash. */
  override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
    const document = super.beforeInsert(given, options, context);
    const { _email: email } = context;
    return typeof email === "string" && email !== ""
      ? { ...document, emailHash: hashEmail(email) }
      : document;
  }

  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    if (isServer) for (const { userId } of context.removedItems ?? []) forgetUser(String(userId));
    super.afterRemove(selector, options, result, context);
  }

  /** The platform's own administrators stay. */
  protected override erase(selector: Selector, options: WriteOptions): number {
    return super.erase(korvessaAdminRemovalSelector(this, selector, options), options);
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    people: People;
  }
}

export const PeopleCollection = builder(People, COLLECTIONS_NAMES.PEOPLE);

export default PeopleCollection;
