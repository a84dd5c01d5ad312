/** Measures the benches of one built file and sends each figure to the process that started this one. */
import { pathToFileURL } from "node:url";

const { benches } = await import(pathToFileURL(process.argv[2]).href);
for (const { name, goal, atMost, measure } of benches) {
  const ratio = await measure();
  if (!Number.isFinite(ratio)) throw new Error(`"${name}" gave no number but ${ratio}`);
  await new Promise((resolve) =>
    process.send({ name, ratio, goal, atMost, holds: atMost ? ratio <= goal : ratio >= goal }, resolve),
  );
}
process.exit(0);
