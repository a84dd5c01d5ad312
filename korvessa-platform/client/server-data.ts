import type { Replica, ReplicaMessage, Replicas } from "korvessa-platform/client/replica";
import type { DataMessage } from "korvessa-platform/client/server-messages";
import { registeredCollections } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";

/**
 * A document that simulated calls have written. The browser shows what they made of it; what the server says
 * meanwhile is kept here, and takes its place when the last of these calls is done.
 */
type Overlaid = { server: Document | undefined; readonly calls: Set<string> };

/** A step of a batch: a change that the server reports, or the end of a call whose data has all come. */
export type DataStep = DataMessage | Readonly<{ msg: "settled"; call: string }>;

/** Brings what the server sends into the browser's collections, around the writes of simulated calls. */
export class ServerData {
  readonly #overlaid = new Map<string, Map<string, Overlaid>>();
  /** The collections that hold documents of this server. */
  readonly #received = new Set<string>();

  constructor(readonly replicas: Replicas) {}

  /** Runs a method ahead of the server's answer. Answers whether it has written anything. */
  simulate(call: string, work: () => void): boolean {
    const collections = this.#writable();
    for (const { replica } of collections) replica.saveOriginals();
    let hasWritten = false;
    try {
      work();
    } finally {
      for (const { name, replica } of collections) {
        for (const [id, original] of replica.retrieveOriginals()) {
          hasWritten = true;
          this.#overlay(name, id, original).calls.add(call);
        }
      }
    }
    return hasWritten;
  }

  /** Every collection that a method can reach, also one that nobody has read yet. */
  #writable(): { name: string; replica: Replica }[] {
    const registered = registeredCollections().flatMap(({ _name }) => _name ?? []);
    const names = new Set([...this.replicas.names(), ...registered]);
    return [...names].map((name) => ({ name, replica: this.replicas.open(name) }));
  }

  #overlay(collection: string, id: string, original: Document | undefined): Overlaid {
    let documents = this.#overlaid.get(collection);
    if (!documents) this.#overlaid.set(collection, (documents = new Map()));
    let overlaid = documents.get(id);
    if (!overlaid) documents.set(id, (overlaid = { server: original, calls: new Set() }));
    return overlaid;
  }

  /** Applies steps in their order. Observers see all of them at once. */
  apply(steps: readonly DataStep[]): void {
    this.#write(this.#toChanges(steps), false);
  }

  /**
   * Puts what a new connection has brought in the place of what the earlier ones had. Documents of calls that
   * are still under way stay as the browser shows them; those of calls that ended with the old one do not.
   */
  replaceAll(steps: readonly DataStep[], endedCalls: readonly string[]): void {
    const shown = new Changes();
    for (const [collection, documents] of this.#overlaid) {
      for (const [id, overlaid] of documents) {
        if (!overlaid.server?.["__noReset"]) overlaid.server = undefined;
        const document = this.replicas.open(collection).getDocument(id);
        if (document) shown.add(collection, { msg: "added", id, fields: fieldsOf(document) });
      }
    }
    const ended = endedCalls.map((call): DataStep => ({ msg: "settled", call }));
    const changes = this.#toChanges([...ended, ...steps]);
    for (const [collection, messages] of shown.byCollection) {
      for (const message of messages) {
        if (this.#overlaid.get(collection)?.has(message.id)) changes.add(collection, message);
      }
    }
    this.#write(changes, true);
  }

  #toChanges(steps: readonly DataStep[]): Changes {
    const changes = new Changes();
    for (const step of steps) {
      if (step.msg === "settled") this.#settle(step.call, changes);
      else {
        this.#received.add(step.collection);
        const overlaid = this.#overlaid.get(step.collection)?.get(step.id);
        if (overlaid) overlaid.server = applyTo(overlaid.server, step);
        else changes.add(step.collection, toReplicaMessage(step));
      }
    }
    return changes;
  }

  #settle(call: string, changes: Changes): void {
    for (const [collection, documents] of this.#overlaid) {
      for (const [id, { server, calls }] of documents) {
        if (!calls.delete(call) || calls.size > 0) continue;
        documents.delete(id);
        changes.add(collection, { msg: "replace", id, replace: server });
      }
    }
  }

  #write(changes: Changes, isReset: boolean): void {
    const names = new Set(
      isReset ? [...this.#received, ...changes.byCollection.keys()] : changes.byCollection.keys(),
    );
    const open: Replica[] = [];
    try {
      for (const name of names) {
        const replica = this.replicas.open(name);
        const messages = changes.byCollection.get(name) ?? [];
        replica.begin(messages.length, isReset && this.#received.has(name));
        open.push(replica);
        for (const message of messages) replica.message(toPresent(message, replica));
      }
    } finally {
      for (const replica of open) replica.end();
    }
  }
}

class Changes {
  readonly byCollection = new Map<string, ReplicaMessage[]>();

  add(collection: string, message: ReplicaMessage): void {
    const messages = this.byCollection.get(collection);
    if (messages) messages.push(message);
    else this.byCollection.set(collection, [message]);
  }
}

function toReplicaMessage(step: DataMessage): ReplicaMessage {
  if (step.msg === "removed") return { msg: "removed", id: step.id };
  if (step.msg === "added") return { msg: "added", id: step.id, fields: step.fields };
  const cleared = Object.fromEntries(step.cleared.map((name) => [name, undefined]));
  return { msg: "changed", id: step.id, fields: { ...step.fields, ...cleared } };
}

/** A document that a refused call had removed, or that a reset has, is not there to be replaced: it comes back. */
function toPresent(message: ReplicaMessage, replica: Replica): ReplicaMessage {
  if (message.msg !== "replace" || !message.replace || replica.getDocument(message.id)) return message;
  return { msg: "added", id: message.id, fields: fieldsOf(message.replace) };
}

function applyTo(document: Document | undefined, step: DataMessage): Document | undefined {
  if (step.msg === "removed") return undefined;
  const changed: Document = { ...document, ...step.fields, _id: step.id };
  if (step.msg === "changed") for (const name of step.cleared) delete changed[name];
  return changed;
}

const fieldsOf = ({ _id, ...fields }: Document): Omit<Document, "_id"> => fields;
