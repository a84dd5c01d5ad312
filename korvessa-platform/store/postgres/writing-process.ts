import { setTimeout as wait } from "node:timers/promises";
import { openNamedPlace } from "korvessa-platform/store/open";

/** A server that tests start beside others: `writing-process PLACE NAME COUNT`. */
const [, , place, name = "", count = "0"] = process.argv;
const store = await openNamedPlace(place);
const table = store.open("notes", { value: [["writer"]] });
const say = (text: string): void => void process.stdout.write(`${text}\n`);

const heard: string[] = [];
store.follow((changes) => void heard.push(...changes.map(({ id }) => id)));
const shown = new Set<string>();
table.observe({ selector: {} }, { added: ({ _id }) => void shown.add(_id) });
process.stdin.once("end", () => process.exit(0));
say("ready");
await new Promise((resolve) => process.stdin.once("data", resolve));

/** Half of the writes run beside those of others, the other half have them wait. */
for (let number = 0; number < Number(count); number++) {
  try {
    store.atomic(
      () => {
        table.insert({ _id: `${name}-${number}`, writer: name });
        table.update({ _id: "count" }, { $inc: { notes: 1 } }, { upsert: true });
      },
      { mayRepeat: number % 2 === 0 },
    );
    await store.durable();
    say(`${name}-${number}`);
  } catch {
    say(`lost ${name}-${number}`);
    await wait(20);
  }
  await wait(1);
}
say("done");
process.stdin.on("data", () => say(JSON.stringify({ heard, shown: [...shown] })));
