/**
 * A PostgreSQL server for a test that ends it: says its address, then follows the words "end" (at once, as when its
 * machine fails), "start", "pause" (it answers nobody any more) and "goOn" on its input, and answers each with the same word. It goes with whoever has started it,
 * however that ends. Settings of the server may follow: `node scripts/postgres-server.mjs fsync=off`.
 */
import { createInterface } from "node:readline";
import { findPostgres, startPostgres } from "./postgres.mjs";

// Ctrl+C reaches all programs of a terminal, this one too. Its input ends with whoever has started it.
for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) process.on(signal, () => {});

const settings = Object.fromEntries(process.argv.slice(2).map((setting) => setting.split("=")));
const server = await startPostgres(await findPostgres(), settings);
const say = (text) => process.stdout.write(`${text}\n`);
process.stdout.on("error", () => {}); // Nobody may be left to hear it.
say(server.url);
for await (const word of createInterface({ input: process.stdin })) {
  if (["end", "start", "pause", "goOn"].includes(word)) await server[word]();
  say(word);
}
await server.stop();
