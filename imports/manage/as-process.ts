/** The operator's command in a process that a test starts: `node scripts/run.mjs imports/manage/as-process.ts …`. */
process.argv.splice(2, 1);
await import("imports/manage/entry");

export {};
