import { spawn } from "node:child_process";
import { chownSync, existsSync, mkdtempSync, readFileSync, readdirSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { delimiter, join } from "node:path";
import { setTimeout as wait } from "node:timers/promises";
import { run } from "./project.mjs";

/** Where Debian puts the server's programs, a folder for each version. */
const VERSIONS = "/usr/lib/postgresql";

/** Package servers are away now and then, and another installation may hold the lock. */
const TRIES = 4;
const TRY_AGAIN_AFTER = 5000;

/** The folder with the server's programs, if it is installed. */
function findPrograms() {
  const versions = existsSync(VERSIONS) ? readdirSync(VERSIONS).sort((one, other) => other - one) : [];
  const folders = [
    process.env.POSTGRES_BIN ?? "",
    ...(process.env.PATH ?? "").split(delimiter),
    ...versions.map((version) => join(VERSIONS, version, "bin")),
  ];
  return folders.find((folder) => existsSync(join(folder, "initdb")) && existsSync(join(folder, "postgres")));
}

/**
 * The folder with PostgreSQL's programs: the one that `POSTGRES_BIN` names, one on the path, or the system's package,
 * newly installed. Fails with what to do where there is none.
 */
export async function findPostgres() {
  const found = findPrograms();
  if (found) return found;
  const hasApt = ["/usr/bin/apt-get", "/bin/apt-get"].some(existsSync);
  if (process.getuid?.() !== 0 || !hasApt)
    throw new Error(
      "No PostgreSQL was found: install the server, or name the folder of its programs in POSTGRES_BIN",
    );
  console.error("Installing PostgreSQL …");
  const env = { DEBIAN_FRONTEND: "noninteractive" };
  const patience = ["-o", "DPkg::Lock::Timeout=300", "-o", "Acquire::Retries=3"];
  let last = "";
  for (let attempt = 0; attempt < TRIES; attempt++) {
    if (attempt > 0) await wait(TRY_AGAIN_AFTER * attempt);
    // A list that cannot be brought up to date may still name a package that is there.
    await run("apt-get", [...patience, "update"], { env, quiet: true });
    const packages = ["install", "--yes", "--no-install-recommends", "postgresql"];
    last = (await run("apt-get", [...patience, ...packages], { env, quiet: true })).output;
    // Where no service can be started the installation may end with an error, and the programs are there all the same.
    const installed = findPrograms();
    if (installed) return installed;
  }
  throw new Error(`PostgreSQL could not be installed:\n${last}`);
}

/** The server refuses to run for the system's administrator. */
async function otherUser() {
  if (process.getuid?.() !== 0) return {};
  for (const name of ["postgres", "nobody"]) {
    const [user, group] = await Promise.all(
      ["-u", "-g"].map((kind) => run("id", [kind, name], { quiet: true })),
    );
    if (user.code === 0 && group.code === 0) return { uid: Number(user.output), gid: Number(group.output) };
  }
  throw new Error("PostgreSQL needs another user than root to run, and there is neither postgres nor nobody");
}

function carryOut(program, parameters, options) {
  return new Promise((resolve, reject) => {
    const child = spawn(program, parameters, { ...options, stdio: ["ignore", "pipe", "pipe"] });
    const chunks = [];
    for (const stream of [child.stdout, child.stderr]) stream.on("data", (chunk) => chunks.push(chunk));
    child.on("error", reject);
    child.on("close", (code) =>
      code === 0 ? resolve() : reject(new Error(`${program} failed:\n${Buffer.concat(chunks).toString()}`)),
    );
  });
}

/**
 * Starts a PostgreSQL server in a temporary folder, which only this machine reaches, through a file there. Answers its
 * address, and the functions that end it hard, start it again, let it stand still for a time, and remove it with all it holds.
 */
export async function startPostgres(programs, settings = {}) {
  const user = await otherUser();
  // The administrator's own folder for such things may be closed to others.
  const folder = mkdtempSync(join(user.uid === undefined ? tmpdir() : "/tmp", "postgres-"));
  if (user.uid !== undefined) chownSync(folder, user.uid, user.gid);
  const data = join(folder, "data");
  const options = { ...user, cwd: folder, env: { PATH: process.env.PATH, LC_ALL: "C.UTF-8" } };
  await carryOut(
    join(programs, "initdb"),
    ["-D", data, "-U", "korvessa", "-E", "UTF8", "--locale=C", "--auth=trust", "--no-sync"],
    options,
  );
  const given = { listen_addresses: "", unix_socket_directories: folder, max_connections: 300, ...settings };
  const control = (...parameters) => carryOut(join(programs, "pg_ctl"), ["-D", data, ...parameters], options);
  const start = () =>
    control(
      ...["-w", "-t", "120", "-l", join(folder, "log")],
      ...[
        "-o",
        Object.entries(given)
          .map(([name, value]) => `-c ${name}='${value}'`)
          .join(" "),
        "start",
      ],
    );
  const end = () => control("-m", "immediate", "-w", "stop");
  /** Has all its processes stand still: whoever talks to it hears nothing, as when the way there is lost. */
  const signalAll = async (signal) => {
    const [first] = readFileSync(join(data, "postmaster.pid"), "utf8").split("\n");
    const { output } = await run("ps", ["-o", "pid=", "--ppid", first], { quiet: true });
    for (const id of [first, ...output.trim().split(/\s+/)]) process.kill(Number(id), signal);
  };
  const stop = async () => {
    await end().catch(() => {});
    rmSync(folder, { recursive: true, force: true, maxRetries: 10 });
  };
  await start().catch(async (error) => {
    await stop();
    throw error;
  });
  return {
    url: `postgresql:///postgres?host=${encodeURIComponent(folder)}&user=korvessa`,
    start,
    end,
    pause: () => signalAll("SIGSTOP"),
    goOn: () => signalAll("SIGCONT"),
    stop,
  };
}
