import { roleOf, portOf } from "imports/startup/server/read-settings";
import { setting } from "korvessa-platform/settings";
import { runStartup } from "korvessa-platform/startup";
import { reloadPages } from "korvessa-platform/web/reload";
import { startWebServer } from "korvessa-platform/web/server";
import { onStop, stopEverything } from "korvessa-platform/web/stopping";

const STOP_SECONDS = 25;

const { env } = process;
const role = roleOf(env);

if (env["RELOAD"]) reloadPages();
runStartup();

const web = await startWebServer({
  port: portOf(role, env),
  clientFolder: env["CLIENT_DIR"] ?? "dist/client",
});
onStop("the web server", () => web.stop());

const stopSeconds = setting("stopSeconds");

async function end(): Promise<void> {
  const succeeded = await stopEverything(
    1000 * (typeof stopSeconds === "number" ? stopSeconds : STOP_SECONDS),
  );
  process.exit(succeeded ? 0 : 1);
}

for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, () => void end());
// Without the command that started it, nobody could end this process in an orderly way.
process.on("disconnect", () => void end());

const address = setting(role === "admin" ? "public.adminHost" : "public.appHost");
process.send?.({ address });
