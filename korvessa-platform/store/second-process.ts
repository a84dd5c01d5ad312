import type { Indexes } from "korvessa-platform/collection/table";
import { inBatches } from "korvessa-platform/store/batches";
import { openStore } from "korvessa-platform/store/store";

/** A process that tests start beside their own, on the same folder: `second-process FOLDER TASK`. */
const [, , folder = "", task] = process.argv;
const store = openStore({ folder });
const indexes: Indexes = { value: [["round"]], list: ["tags"], text: ["name"] };
const table = store.open("notes", indexes);
const say = (text: string): void => void process.stdout.write(`${text}\n`);

/** Writes until it is ended, three documents at a time, and says the number of each that is safe. */
async function write(): Promise<never> {
  for (let round = table.count({ selector: {} }); ; round++) {
    store.atomic(() => {
      for (const part of ["a", "b", "c"])
        table.insert({ _id: `${round}-${part}`, round, name: `Round ${round}`, tags: [`r${round}`] });
      table.update({ _id: "count" }, { $inc: { rounds: 1 } }, { upsert: true });
    });
    await store.durable();
    say(String(round));
  }
}

/** Writes beside another process and says in which order it heard of both's writes, once it has heard of all. */
function exchange(total: number): void {
  const heard: string[] = [];
  store.follow((changes) => {
    heard.push(...changes.map(({ id }) => id));
    if (heard.length === total) say(JSON.stringify(heard));
  });
  say("ready");
  let number = 0;
  const timer = setInterval(() => {
    for (let burst = 0; burst < 3 && number < total / 2; burst++) table.insert({ _id: `second-${number++}` });
    if (number === total / 2) clearInterval(timer);
  }, 1);
}

/** Imports a list whose items take some milliseconds each, and says when it has ended. */
async function importSlowly(): Promise<void> {
  say("ready");
  const items = Array.from({ length: 300 }, (_, item) => item);
  await inBatches(store, items, (item) => {
    table.insert({ _id: `item-${item}` });
    for (const end = performance.now() + 4; performance.now() < end;);
  });
  say("done");
}

if (task === "write") await write();
else if (task === "import") await importSlowly();
else exchange(Number(task));
setInterval(() => {}, 1000);
