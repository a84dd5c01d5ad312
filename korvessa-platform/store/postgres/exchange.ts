import type { SqlValue } from "korvessa-platform/store/engine";
import type { Outcome, Statement } from "korvessa-platform/store/postgres/messages";
import { untilSilent } from "korvessa-platform/store/postgres/session";
import type { Client, Connection, Submittable } from "korvessa-vendor/pg";

const toValue = (value: SqlValue): Buffer | string | null => {
  if (value === null) return null;
  if (!(value instanceof Uint8Array)) return String(value);
  return Buffer.from(value.buffer, value.byteOffset, value.byteLength);
};

/**
 * Statements that reach the database in one piece and are answered in one: it wakes nobody in between. Where no
 * transaction is open they are one themselves. After one that fails none is carried out.
 */
class Exchange implements Submittable {
  readonly outcomes: Outcome[] = [];
  #rows: (readonly unknown[])[] = [];

  constructor(
    readonly statements: readonly Statement[],
    /** The names of the statements that this connection has prepared. */
    readonly prepared: Set<string>,
    /** Called once. The library puts its own function in this place, which also ends its wait. */
    public callback: (error: Error | null) => void,
  ) {}

  submit(connection: Connection): void {
    connection.stream.cork();
    try {
      for (const { text, name = "", values = [] } of this.statements) {
        if (!this.prepared.has(name)) {
          // It may be there from a time when another statement has failed.
          if (name) connection.close({ type: "S", name }, true);
          connection.parse({ name, text, types: [] }, true);
        }
        connection.bind({ statement: name, values: values.map(toValue) }, true);
        connection.execute({}, true);
      }
      connection.sync();
    } finally {
      connection.stream.uncork();
    }
  }

  handleDataRow({ fields }: Readonly<{ fields: readonly unknown[] }>): void {
    this.#rows.push(fields);
  }

  /** The text is like "INSERT 0 1", "UPDATE 3" or "COMMIT". */
  handleCommandComplete({ text }: Readonly<{ text: string }>): void {
    const words = text.split(" ");
    this.outcomes.push({ rows: this.#rows, count: Number(words.at(-1)) || 0, command: words[0] ?? "" });
    this.#rows = [];
  }

  handleError(error: Error): void {
    this.callback(error);
  }

  handleReadyForQuery(): void {
    for (const { name } of this.statements) if (name) this.prepared.add(name);
    this.callback(null);
  }
}

/** Carries statements out. Answers what each has brought, and the error of the one that follows them. */
export function exchange(
  client: Client,
  statements: readonly Statement[],
  prepared: Set<string>,
  isServing?: boolean,
): Promise<Readonly<{ outcomes: readonly Outcome[]; error: Error | null }>> {
  const answer = new Promise<Readonly<{ outcomes: readonly Outcome[]; error: Error | null }>>((resolve) => {
    const running = new Exchange(statements, prepared, (error) =>
      resolve({ outcomes: running.outcomes, error }),
    );
    client.query(running);
  });
  return untilSilent(client, answer, isServing);
}
