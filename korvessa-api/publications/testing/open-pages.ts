/*
 * Checks that clients who stay subscribed while documents change end up with what a newcomer would
 * get. `open` connects a client for each role and case, and `follow` changes a document and then
 * restores it, comparing all pages after both steps. For the comparison the publications' bodies
 * are run anew and their parts read from the store, past any shared answers. Both sides become
 * maps keyed by collection and id, and each difference turns into a line of text. The pages pass
 * when no such line remains.
 */
import { SharedAnswer } from "korvessa-api/utils/access/shared-answer";
import { ROLES, type Role, type TestEvent } from "korvessa-api/utils/testing/event";
import { Cursor } from "korvessa-platform/collection/cursor";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, FieldChoice } from "korvessa-platform/documents/types";
import { equals, type Fields } from "korvessa-platform/ejson";
import { runFor } from "korvessa-platform/methods/invocation";
import type { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { Channel } from "korvessa-platform/publications/channel";
import { unite } from "korvessa-platform/publications/document-packet";
import { Feed } from "korvessa-platform/publications/feed";
import {
  findPublication,
  type PublicationBody,
  publicationsForEverybody,
  type PublishedPart,
} from "korvessa-platform/publications/publish";
import { Subscription } from "korvessa-platform/publications/subscription";
import { pickBy } from "korvessa-vendor/lodash";
import { expect, vi } from "vitest";

/** Documents by collection and id. */
type Held = ReadonlyMap<string, Fields>;

const connection = {
  id: "new",
  clientAddress: "127.0.0.1",
  openedAt: 0,
  httpHeaders: {},
  close() {},
  onClose() {},
};
/**
 * Takes the notices of a run without doing anything, since only the feeds and the returned parts
 * matter here.
 */
const silent = { entered() {}, ready() {}, stopped() {}, event() {} };

/** What a part of an answer brings, straight from the store. */
function read(part: Exclude<PublishedPart, Channel>): Feed {
  const fill = (name: string, documents: readonly Document[], fields?: FieldChoice): Feed => {
    const feed = new Feed(name, fields);
    for (const document of documents) feed.documents.set(document._id, document);
    return feed;
  };
  // The order of these checks decides how a part is read: derived documents as they come, then a
  // search that depends on values, and otherwise a cursor, bare or wrapped with its own name and
  // fields.
  if ("derive" in part) return fill(part.collectionName, part.derive());
  if ("values" in part) return fill(part.collectionName, part.find(part.values()).documents(), part.fields);
  const { cursor, collectionName, fields } = part instanceof Cursor ? { cursor: part } : part;
  const { table, query } = cursor;
  // The search leaves the choice of fields out and the feed gets it instead. A choice made on the
  // part goes before that of the cursor's query.
  const found = table.find({ ...query, fields: undefined });
  return fill(collectionName ?? table.name, found, fields ?? query.fields);
}

/** What publications bring somebody who has never asked before. Nothing is used that is kept for others. */
function askAnew(bodies: readonly PublicationBody[], terms: Fields, userId: string | null): Held {
  // Each question is computed again while this stands in, so a stale shared answer cannot hide on
  // both sides of the comparison.
  const kept = vi.spyOn(SharedAnswer.prototype, "of").mockImplementation(function (
    this: SharedAnswer<unknown, unknown>,
    question: unknown,
  ) {
    return this.compute(question);
  });
  const feeds = bodies.flatMap((body) => {
    const run = new Subscription({ userId, connection }, silent);
    const published = runFor(run, () => body.call(run, terms));
    if (published instanceof Promise) throw new Error("These publications answer at once");
    const parts = [published ?? []].flat();
    return [...run.feeds, ...parts.flatMap((part) => (part instanceof Channel ? [] : read(part)))];
  });
  kept.mockRestore();
  const held = new Map<string, Fields>();
  for (const { collection, documents } of feeds)
    for (const id of documents.keys()) {
      // Several feeds can hold the same document with different fields, so those of one collection
      // are united. A document in two feeds is set twice under the same key, with the same result.
      const others = feeds.filter((feed) => feed.collection === collection);
      held.set(`${collection} ${id}`, unite(others, (feed) => feed.documents.get(id)) ?? {});
    }
  return held;
}

/**
 * The keys have the same form as in `askAnew`, such as "files a", or nothing would match.
 */
const heldBy = ({ collections }: PlainClient): Held =>
  new Map(
    [...collections].flatMap(([name, documents]) =>
      [...documents].map(([id, fields]) => [`${name} ${id}`, fields] as const),
    ),
  );

/**
 * A field that is there but undefined counts as absent: { a: 1, b: undefined } equals { a: 1 }.
 */
const isPresent = (value: unknown): boolean => value !== undefined;

/**
 * If the page holds "files a" and a newcomer gets "files b", this gives "lacks files b" and "still
 * has files a". A key on both sides with unequal fields gives "has an old".
 */
function differences(held: Held, fresh: Held): string[] {
  const lost = [...fresh.keys()].filter((key) => !held.has(key)).map((key) => `lacks ${key}`);
  const others = [...held].flatMap(([key, fields]) => {
    const wanted = fresh.get(key);
    if (!wanted) return `still has ${key}`;
    return equals(pickBy(fields, isPresent), pickBy(wanted, isPresent)) ? [] : `has an old ${key}`;
  });
  return [...lost, ...others];
}

/** Who belongs to another event is a visitor here. */
const VIEWERS = [undefined, ...ROLES.filter((role) => role !== "memberElsewhere")];

type Page = Readonly<{ role: Role | undefined; name: string; terms: Fields; client: PlainClient }>;

/**
 * Subscribers of all kinds who stay while things change. What they hold must always be what somebody gets who comes only
 * then: what is no longer for them has left, and what is new has come.
 */
export class OpenPages {
  private constructor(
    readonly event: TestEvent,
    readonly pages: readonly Page[],
  ) {}

  /** Each case names a publication, and what the client sends. */
  static async open(
    event: TestEvent,
    cases: readonly (readonly [name: string, terms: object, ...rest: unknown[]])[],
  ): Promise<OpenPages> {
    const { communityId, accountId, siteId } = event;
    const pages: Page[] = [];
    for (const role of VIEWERS)
      for (const [name, given] of cases) {
        const client = await event.connect(role);
        // What the case gives comes last, so it can replace the event's own ids.
        const terms = { communityId, accountId, siteId, ...given };
        await client.subscribe(name, terms);
        pages.push({ role, name, terms, client });
      }
    return new OpenPages(event, pages);
  }

  /** Changes a document, and back again. All pages must follow both. */
  async follow(collection: string, _id: string, fields: Fields): Promise<void> {
    // Read before the change, as the old values are needed to go back.
    const before = getCollection(collection).find(_id).documents()[0];
    if (!before) throw new Error(`There is no ${_id} in ${collection}`);
    this.event.change(collection, _id, fields);
    // Waiting here matters: if the document were restored at once, a page that missed both changes
    // would still look right.
    await this.#areUpToDate();
    // Only the named fields go back, and one that was absent is passed as null. Names are looked
    // up as they stand, so they must be top-level fields.
    const past = Object.keys(fields).map((name) => [name, before[name] ?? null]);
    this.event.change(collection, _id, Object.fromEntries(past));
    await this.#areUpToDate();
  }

  async #areUpToDate(): Promise<void> {
    // Tried again until there are no flaws or the time for waiting is over, since updates may
    // still be on their way.
    await vi.waitFor(async () => {
      await Promise.all(this.pages.map(({ client }) => client.settle()));
      expect(this.pages.flatMap((page) => this.#flawsOf(page))).toEqual([]);
    });
  }

  #flawsOf({ role, name, terms, client }: Page): string[] {
    // The client also holds what is published to everybody without asking, so those bodies belong
    // to the fresh answer too.
    const bodies = [...publicationsForEverybody(), findPublication(name) ?? []].flat();
    const userId = role ? this.event.people[role].userId : null;
    return differences(heldBy(client), askAnew(bodies, terms, userId)).map(
      (flaw) => `${name} ${JSON.stringify(terms)}: ${role ?? "visitor"} ${flaw}`,
    );
  }
}
