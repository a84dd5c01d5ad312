/*
 * Fills the store with a community and readers for tests that send messages. The constructor
 * inserts the community and runs the communication setup for it; readers are added afterwards and
 * share its ids.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { currentStore } from "korvessa-platform/store/current";
import { setUpCommunication } from "korvessa-communication/server/setup/communication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { COMMUNITIES, PEOPLE, PEOPLE_PROFILES, USERS } = COLLECTIONS_NAMES;

type Reader = Readonly<{ userId: string; personId: string; profileId: string; address: string }>;

/** A community with all that its messages need, and people to write to. */
export class TestAudience {
  /**
   * Made anew for each instance, and set before the constructor's body uses them.
   */
  readonly communityId = randomId();
  readonly accountId = randomId();

  constructor() {
    getCollection(COMMUNITIES).table.insert({
      _id: this.communityId,
      accountId: this.accountId,
      name: "Spring & Fair",
      slug: "spring",
      domain: "spring.example",
      timeZone: "Europe/Berlin",
    });
    setUpCommunication(this.communityId);
  }

  addReader(name: string, membership: object = {}): Reader {
    const { accountId, communityId } = this;
    const [userId, personId, profileId] = [randomId(), randomId(), randomId()];
    const address = `${name.toLowerCase()}@readers.example`;
    const names = { firstName: name, lastName: "Test" };
    getCollection(USERS).table.insert({ _id: userId, accountId, emails: [{ address }] });
    getCollection(PEOPLE).table.insert({ _id: personId, userId, accountId, ...names });
    getCollection(PEOPLE_PROFILES).table.insert({
      _id: profileId,
      personId,
      communityId,
      ...names,
      membership,
      unreadNotificationsCount: 0,
    });
    return { userId, personId, profileId, address };
  }

  /**
   * Names run from r0 to r(count - 1) and begin at r0 again with each call, so a second call
   * repeats addresses.
   */
  addReaders(count: number): Reader[] {
    return currentStore().atomic(() =>
      Array.from({ length: count }, (_, index) => this.addReader(`r${index}`)),
    );
  }
}
