import type { Table, Tables } from "korvessa-platform/collection/table";
import { currentTables } from "korvessa-platform/collection/tables";
import { randomId } from "korvessa-platform/random";

type Listener = (event: unknown) => void;

const EVENTS = "events";

/** Every process has heard of an event long before it is this old, in milliseconds. */
const KEPT_FOR = 60_000;
const FORGET_EVERY = 10_000;

const listeners = new Map<string, Set<Listener>>();
let followed: Tables | undefined;
let forgottenAt = 0;

const INDEXES = { value: [["at"]] };

const openTable = (): Table => currentTables().open(EVENTS, INDEXES);

/**
 * Tells an event to all who follow the channel, in whichever process they are connected. It goes out with the
 * transaction in which it is told; who comes later does not hear of it.
 */
export function publishEvent(channel: string, event: unknown): void {
  const table = openTable();
  const at = Date.now();
  table.insert({ _id: randomId(), channel, event, at: new Date(at) });
  if (at - forgottenAt < FORGET_EVERY) return;
  forgottenAt = at;
  table.remove({ at: { $lt: new Date(at - KEPT_FOR) } });
}

/** What a publication returns to let its subscribers follow the events of a channel. */
export class Channel {
  constructor(readonly name: string) {}

  listen(listener: Listener): () => void {
    followEvents();
    const present = listeners.get(this.name) ?? new Set();
    listeners.set(this.name, present.add(listener));
    return () => {
      present.delete(listener);
      if (present.size === 0 && listeners.get(this.name) === present) listeners.delete(this.name);
    };
  }
}

/** All channels of this process are heard through one live query. */
function followEvents(): void {
  if (followed === currentTables()) return;
  followed = currentTables();
  let isPast = true;
  openTable().observe(
    { selector: {} },
    {
      added({ channel, event }) {
        if (isPast || typeof channel !== "string") return;
        for (const listener of Array.from(listeners.get(channel) ?? [])) listener(event);
      },
    },
  );
  isPast = false;
}
