import {
  addressWord,
  findCalled,
  idKey,
  type LastImport,
} from "korvessa-collections/collections/data-import/last-imports";
import { findNamed } from "korvessa-collections/collections/users/claims";
import { registerKnown, registerListed } from "korvessa-collections/collections/users/owner";
import type Community from "korvessa-collections/models/communities/community";
import type Profile from "korvessa-collections/models/people/profile";
import { calledHere } from "korvessa-importer/server/import/can-become";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { uniqBy } from "korvessa-vendor/lodash";

const { IMPORT_JOBS, PEOPLE, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** A profile and its person. */
export type Member = Readonly<{ id: string; personId: string; name: string }>;

const memberOf = (profile: Profile | undefined): Member | undefined =>
  profile && {
    id: profile._id,
    personId: profile.personId,
    name: calledHere(profile),
  };

/** Somebody, and the list that calls them so. */
export type Meant = Readonly<{ profile: Profile; note?: LastImport }>;

/** Whether two lists come from one outside system. Of files nobody knows it. */
function isSameSystem(one: string, other: string | undefined): boolean {
  const systemOf = (source = ""): string | null | undefined =>
    getCollection(IMPORT_JOBS).findOne(source)?.feedInfo?.dataSource;
  const system = systemOf(one);
  return Boolean(system) && system === systemOf(other);
}

/** Finds people of a community by what outside systems call them. Lists name the same ones again and again. */
export class PeopleFinder {
  readonly #community: Community;
  readonly #source: string | undefined;
  readonly #byId = new Map<string, Member | undefined>();
  readonly #byName = new Map<string, Member | undefined>();

  constructor(community: Community, source?: string) {
    this.#community = community;
    this.#source = source;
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

  /**
   * Whom an id or an address can mean: its owner, else those whom lists call so. An id means first whom a list of the same
   * outside system has by it.
   */
  findAll(name: string): readonly Meant[] {
    const { _id: communityId, accountId } = this.#community;
    const isAddress = name.includes("@");
    const user = isAddress ? findNamed(name, accountId) : undefined;
    const person = user && getCollection(PEOPLE).findOne({ userId: user._id, accountId });
    const owner = this.#findOne(
      isAddress ? { personId: person?._id ?? "" } : { "membership.externalId": name },
    );
    if (isAddress && owner) return [{ profile: owner }];
    const called = isAddress ? { words: addressWord(name) } : { key: idKey(name) };
    const listed = findCalled(called, communityId, "people").flatMap((note) => {
      const profile = this.#findOne({ _id: note.recordId });
      return profile ? { profile, note } : [];
    });
    const related = listed.filter(({ note }) => isSameSystem(note.source, this.#source));
    const all = related.length > 0 ? related : [...listed, ...(owner ? [{ profile: owner }] : [])];
    return uniqBy(all, ({ profile }) => profile._id);
  }

  #lookUp(name: string): Profile | undefined {
    const [meant, ...others] = this.findAll(name);
    return others.length === 0 ? meant?.profile : undefined;
  }
}
