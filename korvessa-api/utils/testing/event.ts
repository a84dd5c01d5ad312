import "korvessa-collections/collections";
import "korvessa-platform/accounts/login";
import { createLoginToken } from "korvessa-platform/accounts/login-tokens";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { startTestServer, type TestServer } from "korvessa-platform/protocol/testing/test-server";
import { randomId } from "korvessa-platform/random";
import Permissions from "korvessa-collections/collections/permissions/permissions";
import { RolesCollection } from "korvessa-collections/collections/permissions/roles";
import { ALL_COMMUNITY_FEATURES_VALUES } from "korvessa-utilities/constants/community-features";
import {
  type Action,
  CRUD,
  GROUPS,
  type PermissionCondition,
  type PermissionGroup,
  SOURCE_ROLES,
  TARGET_ROLES,
  type TargetRole,
} from "korvessa-utilities/constants/permissions";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { get } from "korvessa-vendor/lodash";

// What members do is told to others by campaigns.
await import("korvessa-communication/server/setup/communication");

const { COMMUNITIES, ORGANIZATIONS_PROFILES, PEOPLE, PEOPLE_PROFILES, SITES, USERS } = COLLECTIONS_NAMES;

/** All tests reach the server at its bare address, which is the first community's. */
function answerToBareAddress(): void {
  const firstCommunity = () => getCollection(COMMUNITIES).findOne({});
  Object.assign(getCollection(COMMUNITIES), {
    findOneByHost: firstCommunity,
    findOneByAdminHost: firstCommunity,
  });
}

/** Everybody whom a rule of access can tell apart. A visitor is nobody of them. */
export const ROLES = ["member", "otherMember", "memberElsewhere", "staff", "administrator"] as const;
export type Role = (typeof ROLES)[number];

type Participant = Readonly<Record<"userId" | "personId" | "profileId" | "communityId", string>>;

/** Two events of two accounts on a running server, with people to call as. */
export class TestEvent {
  readonly accountId = randomId();
  readonly communityId = randomId();
  readonly siteId = randomId();
  readonly organizationId = randomId();
  readonly elsewhere = { accountId: randomId(), communityId: randomId(), siteId: randomId() };
  readonly people: Readonly<Record<Role, Participant>>;
  readonly #clients: PlainClient[] = [];

  private constructor(readonly server: TestServer) {
    answerToBareAddress();
    for (const { accountId, communityId, siteId } of [this, this.elsewhere]) {
      this.store(COMMUNITIES, { _id: communityId, accountId, features: ALL_COMMUNITY_FEATURES_VALUES });
      this.store(SITES, { _id: siteId, communityId });
    }
    this.store(ORGANIZATIONS_PROFILES, {
      organizationId: this.organizationId,
      communityId: this.communityId,
    });
    this.people = {
      member: this.addPerson({}),
      otherMember: this.addPerson({}),
      memberElsewhere: this.addPerson({}, this.elsewhere),
      staff: this.addPerson({ staffOrganizationId: this.organizationId }),
      administrator: this.addPerson({ membership: { isAdmin: true } }),
    };
  }

  static async start(): Promise<TestEvent> {
    return new TestEvent(await startTestServer());
  }

  /** Stores a document as it is, past schemas and hooks. Answers its id. */
  store(collection: string, fields: Fields): string {
    const _id = typeof fields["_id"] === "string" ? fields["_id"] : randomId();
    getCollection(collection).table.insert({ ...fields, _id });
    return _id;
  }

  /** Stores a document unless one with its id is there. */
  storeOnce(collection: string, fields: Fields): string {
    const { _id } = fields;
    const isThere = typeof _id === "string" && getCollection(collection).find(_id).count() > 0;
    return isThere ? _id : this.store(collection, fields);
  }

  change(collection: string, _id: string, fields: Fields): void {
    getCollection(collection).table.update({ _id }, { $set: fields });
  }

  idsIn(collection: string): string[] {
    return getCollection(collection)
      .find({})
      .documents()
      .map(({ _id }) => _id);
  }

  profileOf(role: Role): string {
    return this.people[role].profileId;
  }

  /** Adds somebody whom no role describes. */
  addPerson(
    profile: Fields,
    { accountId, communityId }: Readonly<{ accountId: string; communityId: string }> = this,
  ): Participant {
    const userId = this.store(USERS, { accountId });
    const personId = this.store(PEOPLE, { userId, accountId });
    const rolesIds = [RolesCollection.findOrCreate({ communityId, name: SOURCE_ROLES.ATTENDEE })];
    const fields = { personId, communityId, rolesIds, membership: {}, ...profile };
    return { userId, personId, communityId, profileId: this.store(PEOPLE_PROFILES, fields) };
  }

  /** Lets everybody read the event's people, organisations and sessions, as a public event does. */
  openToAll(): void {
    const { communityId } = this;
    const can = [CRUD.READ];
    for (const source of [SOURCE_ROLES.ATTENDEE, SOURCE_ROLES.ANONYMOUS])
      for (const group of [GROUPS.MEETINGS, GROUPS.PEOPLE_PROFILES, GROUPS.ORGANIZATIONS_PROFILES])
        Permissions.createWithRoles({ can, group, communityId, source, target: TARGET_ROLES.ALL });
  }

  /** Lets everybody who has a profile do something, as an administrator would by a rule. */
  allow(
    rule: Readonly<{ can: Action; target: TargetRole; group?: PermissionGroup; when?: PermissionCondition }>,
  ): void {
    const { communityId } = this;
    Permissions.createWithRoles({ ...rule, can: [rule.can], communityId, source: SOURCE_ROLES.ATTENDEE });
  }

  /** A connection of its own, signed in as somebody, or a visitor's. */
  async connect(who?: Role | Participant): Promise<PlainClient> {
    const client = await PlainClient.open(this.server.http);
    this.#clients.push(client);
    if (who) {
      const { userId } = typeof who === "string" ? this.people[who] : who;
      const { error } = await client.call("login", { resume: createLoginToken(userId).token });
      if (error) throw new Error(`User ${userId} cannot sign in`);
    }
    return client;
  }

  /** Calls a method for this event as somebody. Answers its result, or the code of its error. */
  async call(who: Role | undefined, method: string, argument: object = {}): Promise<unknown> {
    const client = await this.connect(who);
    const { result, error } = await client.call(method, { communityId: this.communityId, ...argument });
    return error ? get(error, "error") : result;
  }

  async stop(): Promise<void> {
    for (const client of this.#clients) client.close();
    await this.server.stop();
  }
}
