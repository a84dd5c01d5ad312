/**
 * A server for the test that ends it hard while it sends a campaign: its arguments are the store's folder and the
 * address of the mail server.
 */
const [folder, server] = process.argv.slice(3);
globalThis.korvessaSettings = { mail: { server, from: "hello@korvessa.example" }, public: {} };

const { keepDocumentsIn } = await import("korvessa-platform/collection/tables");
const { getCollection } = await import("korvessa-platform/collection/registry");
const { jobHandlers } = await import("korvessa-platform/jobs/handlers");
const { Worker } = await import("korvessa-platform/jobs/worker");
const { openStore } = await import("korvessa-platform/store/store");
await import("korvessa-collections/collections");
await import("korvessa-communication/server");
const { CampaignScheduler } = await import("korvessa-communication/src/campaign-scheduler");

keepDocumentsIn(openStore({ folder: String(folder) }));
new Worker(getCollection("jobs"), jobHandlers, { lease: 500 }).start();
CampaignScheduler.worker();
setInterval(() => {}, 1000);

export {};
