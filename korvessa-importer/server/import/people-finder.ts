import { lastImports } from "korvessa-collections/collections/data-import/last-imports";
import { findNamed } from "korvessa-collections/collections/users/claims";
import { registerKnown, registerListed } from "korvessa-collections/collections/users/owner";
import type Community from "korvessa-collections/models/communities/community";
import type Profile from "korvessa-collections/models/people/profile";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { uniq } from "korvessa-vendor/lodash";

const { PEOPLE, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** A profile and its person. */
export type Member = Readonly<{ id: string; personId: string; name: string }>;

const memberOf = (profile: Profile | undefined): Member | undefined =>
  profile && {
    id: profile._id,
    personId: profile.personId,
    name: [profile.firstName, profile.lastName].filter(Boolean).join(" "),
  };

/**
 * Who goes by another name here than in the lists of people, by an address that these have or an id of an earlier
 * registration.
 */
export function findCalled(name: string | undefined, { _id: communityId }: Community): Profile | undefined {
  if (!name) return undefined;
  const names = name.includes("@") ? name.toLowerCase() : name;
  const known = lastImports.find({ communityId, kind: "people", names }).map(({ recordId }) => recordId);
  const selector = { _id: { $in: uniq(known) }, communityId, removedAt: null };
  const called = known.length > 0 ? getCollection(PEOPLE_PROFILES).find(selector).fetch() : [];
  return called.length === 1 ? called[0] : undefined;
}

/** Finds people of a community by what outside systems call them. Lists name the same ones again and again. */
export class PeopleFinder {
  readonly #community: Community;
  readonly #byId = new Map<string, Member | undefined>();
  readonly #byName = new Map<string, Member | undefined>();

  constructor(community: Community) {
    this.#community = community;
  }

  /** By the outside system's id, or their e-mail address; nothing when they are not in the event. */
  find(name: string): Member | undefined {
    if (!this.#byName.has(name)) {
      const member = memberOf(this.#lookUp(name));
      this.#byName.set(name, member);
      if (member) this.#byId.set(member.id, member);
    }
    return this.#byName.get(name);
  }

  /** Who is named for more than a seat: an address, or its id, means its owner, not who has signed up with it. */
  findOwner(name: string, member = this.find(name)): Member | undefined {
    if (member && name.includes("@")) registerListed(this.#community, member.personId, name);
    else if (member) registerKnown(this.#community, member.personId);
    return member;
  }

  /** By the id of their profile: who comes back to an event has another one. */
  get(id: string): Member | undefined {
    if (!this.#byId.has(id)) this.#byId.set(id, memberOf(this.#findOne({ _id: id })));
    return this.#byId.get(id);
  }

  /** Whether they are still there, read anew. */
  isHere(id: string): boolean {
    return this.#findOne({ _id: id }) !== undefined;
  }

  #findOne(selector: object): Profile | undefined {
    const { _id: communityId } = this.#community;
    return getCollection(PEOPLE_PROFILES).findOne({ ...selector, communityId, removedAt: null });
  }

  #lookUp(name: string): Profile | undefined {
    const user = name.includes("@") ? findNamed(name, this.#community.accountId) : undefined;
    const person = user && getCollection(PEOPLE).findOne({ userId: user._id });
    return (
      this.#findOne({ "membership.externalId": name }) ??
      (person && this.#findOne({ personId: person._id })) ??
      findCalled(name, this.#community)
    );
  }
}
