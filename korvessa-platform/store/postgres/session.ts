import { Client } from "korvessa-vendor/pg";

/** How long a connection may take to come about. */
const CONNECT_WITHIN = 3000;

/** A statement that has brought nothing for so long has lost its connection. */
const ANSWER_WITHIN = 60_000;

/** What every connection begins with. Whoever holds a lock and falls silent loses it. */
const SETTINGS = [
  "client_encoding = 'UTF8'",
  "synchronous_commit = off",
  "default_transaction_isolation = 'read committed'",
  "lock_timeout = 20000",
  "idle_in_transaction_session_timeout = 30000",
  // Every collection says what it is searched by: figures that are not there yet must not lead past an index.
  "enable_seqscan = off",
  "jit = off",
];

const asText = { getTypeParser: () => (value: unknown) => value };

/**
 * Opens a connection, whose values come back as texts. Several statements can be under way on it, or with `isInTurn` one
 * exchange after the other.
 */
export async function connect(
  url: string,
  onEnd: (client: Client) => void = () => {},
  { isInTurn = false } = {},
): Promise<Client> {
  const client = new Client({
    connectionString: url,
    pipeline: !isInTurn,
    keepAlive: true,
    connectionTimeoutMillis: CONNECT_WITHIN,
    query_timeout: ANSWER_WITHIN,
    application_name: "korvessa",
    types: asText,
  });
  client.on("error", () => onEnd(client));
  client.on("end", () => onEnd(client));
  await client.connect();
  await client.query(SETTINGS.map((setting) => `SET ${setting}`).join(";"));
  return client;
}
