import type { MessagePort } from "node:worker_threads";
import type { SqlValue } from "korvessa-platform/store/engine";

/** A statement as the database takes it. One with a name is prepared once. */
export type Statement = Readonly<{ text: string; name?: string | undefined; values?: readonly SqlValue[] }>;

/** What the serving thread asks of the connection's thread. The statements go out together, in their order. */
export type Request = Readonly<{
  statements: readonly Statement[];
  /** Nothing was written before or is written by them: after a lost connection they can be asked again. */
  isRepeatable?: boolean;
  /** With it changes are stored, of which others are to hear. */
  hasNews?: boolean;
  /** Only on this connection: what they rest on was read there. */
  connection?: string | undefined;
  /** Whether somebody may wait for this server meanwhile. */
  isServing?: boolean;
}>;

/** What a statement has brought: its rows, how many it concerned, and its name, which tells a commit from its failure. */
export type Outcome = Readonly<{ rows: readonly (readonly unknown[])[]; count: number; command: string }>;

/** What is kept of the database's error. */
export type Refusal = Readonly<{ message: string; code: string; constraint?: string | undefined }>;

export type Reply = Readonly<{ connection: string }> &
  Readonly<{ outcomes: readonly Outcome[] } | { refusal: Refusal; at: number }>;

/** What the connection's thread is started with. */
export type ThreadData = Readonly<{
  url: string;
  /** What others hear it called when it has written. */
  writer: string;
  /** Where requests come in and replies go out. */
  port: MessagePort;
  /** One number that becomes 1 when the reply has been sent. */
  signal: SharedArrayBuffer;
}>;

/** The code of an error that says that there is no connection. */
export const UNREACHABLE = "unreachable";

/** That there is one, but not the one that was named. */
export const ANOTHER_CONNECTION = "another connection";
