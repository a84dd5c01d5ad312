import "imports/startup/server/modules";
import { warnOfMissingUploads, warnOfOtherKey } from "imports/startup/server/common-ground";
import { openExampleEvent } from "imports/startup/server/example-event/example-event";
import { answerNotFound, failurePage, writeErrorPages } from "imports/startup/server/error-pages";
import { openData } from "imports/startup/server/open-data";
import { outliveErrors } from "imports/startup/server/outlive-errors";
import { hasPages, portOf, roleOf } from "imports/startup/server/read-settings";
import { findCollection } from "korvessa-platform/collection/registry";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { JobCollection } from "korvessa-platform/jobs/job-collection";
import { outbox } from "korvessa-platform/jobs/outbox";
import { Worker } from "korvessa-platform/jobs/worker";
import { serveClients } from "korvessa-platform/protocol/server";
import { setting, settings } from "korvessa-platform/settings";
import { runStartup } from "korvessa-platform/startup";
import { requireAccess } from "korvessa-platform/store/access";
import { backUpDaily } from "korvessa-platform/store/backup";
import { Store } from "korvessa-platform/store/store";
import { reloadPages } from "korvessa-platform/web/reload";
import { requireFreePort, startWebServer } from "korvessa-platform/web/server";
import { onHealthCheck } from "korvessa-platform/web/health";
import { onStop, stopEverything } from "korvessa-platform/web/stopping";

const STOP_SECONDS = 25;

const { env } = process;
const role = roleOf(env, settings.public);

async function end(): Promise<void> {
  const given = setting("stopSeconds");
  const succeeded = await stopEverything(1000 * (typeof given === "number" ? given : STOP_SECONDS));
  process.exit(succeeded ? 0 : 1);
}

for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, () => void end());
// Without the command that started it, nobody could end this process in an orderly way.
process.on("disconnect", () => void end());

const port = portOf(role, env);
await requireFreePort(port);

const dataFolder = env["DATA_DIR"] || "data";
if (!setting("databaseUrl")) requireAccess(dataFolder);
const store = await openData(dataFolder);
onHealthCheck(() => store.isWritable);
warnOfMissingUploads(dataFolder);
const backupFolder = setting("backupFolder");
// A database on its own machine is backed up there, and has refused a server with another key.
if (store instanceof Store) {
  warnOfOtherKey(() => store.isWritable);
  onStop("the backups", backUpDaily(store, typeof backupFolder === "string" ? { folder: backupFolder } : {}));
}

// A layer above may have put its own queue in the place of the plain one.
const queue = findCollection("jobs");
const jobs = queue instanceof JobCollection ? queue : new JobCollection();
const worker = new Worker(jobs, jobHandlers);
onStop("the jobs", () => worker.stop());
onStop("the outbox", () => outbox.stop());

if (env["RELOAD"]) reloadPages();
runStartup();
// However long that takes, another server that starts beside this one waits for it, and finds the event.
let signIns: readonly string[] = [];
await store.alone(async () => void (signIns = await openExampleEvent()));
worker.start();
outbox.start();

const clientFolder = env["CLIENT_DIR"] ?? "dist/client";
if (role === "app") writeErrorPages(clientFolder, dataFolder);
if (hasPages(role)) answerNotFound(clientFolder);
const site = hasPages(role) ? { clientFolder, failurePage: failurePage(clientFolder) } : {};
const web = await startWebServer({ port, ...site });
const clients = serveClients(web.server, store);
// The web server takes nobody new from the first moment on, and ends when the last client has gone.
onStop("the web server", async () => {
  await Promise.all([web.stop(), clients.stop()]);
});

// Stored data cannot be left half written.
outliveErrors();

if (role === "app") for (const line of signIns) console.log(line);
const address = hasPages(role) ? setting(`public.${role}Host`) : `http://localhost:${port}`;
// The command that has started this server tells where it is; without one, the server does.
if (process.send) process.send({ address });
else console.log(`The server "${role}" is at`, address);
