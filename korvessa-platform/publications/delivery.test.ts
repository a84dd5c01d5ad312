/*
 * Checks that clients who are told of changes at different moments all end up with what their
 * feeds hold. Random changes go into three feeds of one collection while a few clients catch up
 * ahead of the rest. Each client rebuilds its documents from the messages alone, and the result is
 * compared with the feeds themselves.
 */
import { setTimeout as wait } from "node:timers/promises";
import { expect, test } from "vitest";
import { seeded } from "korvessa-platform/testing/seeded";
import { equals, type Fields, isFields, parse } from "korvessa-platform/ejson";
import { type Frames, Packet } from "korvessa-platform/protocol/packet";
import { catchUp } from "korvessa-platform/publications/delivery";
import { Feed } from "korvessa-platform/publications/feed";
import { Reader } from "korvessa-platform/publications/reader";

/** A client that keeps what it is told. */
class Client {
  readonly documents = new Map<string, Fields>();
  messages = 0;
  /**
   * `catchUp` uses `send` and the rounds use `say`; both lead to the same documents, so a message
   * that comes twice or too late by either way shows up.
   */
  readonly reader = new Reader({ send: (frames) => this.#take(frames), say: (frames) => this.#take(frames) });

  #take(frames: Frames): void {
    this.messages++;
    const packet = frames.inOneText ?? frames;
    if (!(packet instanceof Packet)) throw new Error("Nothing that can be read has come");
    for (const message of [parse(packet.toString())].flat().filter(isFields)) this.#apply(message);
  }

  #apply({ msg, id, fields, cleared = [] }: Fields): void {
    const key = String(id);
    // Only an unknown document may be added, and only a known one changed or removed; this one
    // comparison catches both mistakes.
    if (this.documents.has(key) === (msg === "added"))
      throw new Error(`"${String(msg)}" has come for ${key}`);
    if (msg === "removed") this.documents.delete(key);
    else {
      // A change brings each differing top-level field whole, so laying it over the earlier fields
      // is enough. Fields that have gone are named in `cleared`.
      const next = { ...this.documents.get(key), ...(isFields(fields) ? fields : {}) };
      for (const name of Array.isArray(cleared) ? cleared : []) delete next[String(name)];
      this.documents.set(key, next);
    }
  }
}

test.each([
  ["a few hundred", 300],
  ["a crowd", 2500],
])("%s hear everything, whoever was told first", async (_, size) => {
  const { below, chance, pick } = seeded(size);
  const numbers = new Feed("polls", { votes: 1 });
  const texts = new Feed("polls", { text: 1, votes: 1 });
  /** A list of few, which keeps polls that have left the others. */
  const kept = new Feed("polls", { text: 1 });
  const clients = Array.from({ length: size }, (_none, index) => {
    const client = new Client();
    // Client 1 reads `numbers`, client 3 `texts`, client 7 both, client 20 `numbers` and `kept`,
    // and client 0 all three.
    client.reader.replace([], index % 7 === 0 ? [numbers, texts] : [index % 3 === 0 ? texts : numbers]);
    if (index % 20 === 0) client.reader.replace([], [kept]);
    return client;
  });
  let changes = 0;
  for (let round = 0; round < 300; round++) {
    const id = `poll${below(4)}`;
    const document = chance(0.2)
      ? undefined
      : { _id: id, votes: below(3), ...(chance(0.5) && { text: `Text ${below(3)}` }) };
    for (const feed of [numbers, texts]) feed.put(id, document);
    // `kept` misses about half of the removals, so a reader may have to lose some fields of a poll
    // while its text stays.
    if (document || chance(0.5)) kept.put(id, document);
    changes++;
    // Whoever has voted knows the result before the others do.
    for (let voters = below(3); voters > 0; voters--) catchUp(pick(clients).reader);
    // Without a pause the loop would never give way to timers, and no round could begin between
    // the changes.
    if (chance(0.1)) await wait(below(4));
  }

  const expected = (client: Client): Record<string, Fields> => {
    const own = [numbers, texts, kept].filter(({ readers }) => readers.has(client.reader));
    const all: Record<string, Fields> = {};
    // Where feeds differ the later one wins, as in `unite`: an old text in `kept` covers the one
    // in `texts`.
    for (const feed of own)
      for (const [id, document] of feed.documents) all[id] = { ...all[id], ...feed.choose(document) };
    return all;
  };
  const allHaveHeard = () =>
    expect
      .poll(() => clients.filter((client) => !equal(client.documents, expected(client))).length, {
        timeout: 20_000,
      })
      .toBe(0);
  await allHaveHeard();
  // A copy, because the feeds are emptied below; the added poll makes sure that there is at least
  // one.
  const polls = new Map([...texts.documents, ["last", { _id: "last", votes: 1, text: "Any questions?" }]]);
  for (const isOpen of [true, false, true]) {
    for (const [id, poll] of polls) {
      for (const feed of [numbers, texts]) feed.put(id, isOpen ? poll : undefined);
      if (isOpen) kept.put(id, poll);
    }
    await allHaveHeard();
  }
  // News is gathered: nobody gets a message for each change.
  const sent = clients.reduce((sum, { messages }) => sum + messages, 0);
  expect(sent / size).toBeLessThan(changes);
});

const equal = (documents: ReadonlyMap<string, Fields>, expected: Readonly<Record<string, Fields>>): boolean =>
  equals(Object.fromEntries(documents), expected);
