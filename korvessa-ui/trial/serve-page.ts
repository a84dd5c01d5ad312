import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { once } from "node:events";
import { createServer } from "node:http";
import { tmpdir } from "node:os";
import { extname, join } from "node:path";
import { gzipSync } from "node:zlib";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { loadVite } from "korvessa-vendor/vite";

export type ServedPage = Readonly<{
  address: string;
  /** How many bytes of scripts have been fetched, as they travel. */
  loaded(): number;
  close(): void;
}>;

const TYPES: Readonly<Record<string, string>> = {
  ".js": "text/javascript",
  ".css": "text/css; charset=utf-8",
  ".woff2": "font/woff2",
};

const textsOf = (owner: unknown, name: string): string[] =>
  [memberOf(owner, name)].flat().filter((text) => typeof text === "string");

/** Not each of these pages has the base style sheet, which spares those who want nothing to move. */
const STILL =
  "@layer base{*,::before,::after{transition-property:none}}*,::before,::after{animation-duration:1ms!important;transition-duration:1ms!important}";

/** The style sheets of a module and of those that come with it. */
function stylesOf(manifest: unknown, module: string, seen = new Set<string>()): string[] {
  if (seen.has(module)) return [];
  seen.add(module);
  const chunk = memberOf(manifest, module);
  const inner = textsOf(chunk, "imports").flatMap((one) => stylesOf(manifest, one, seen));
  return [...inner, ...textsOf(chunk, "css")];
}

/**
 * Builds a page as the application is built, and serves it at every address of a server of its own. The scripts that the
 * application's first pages have in common are none of this page's: here the bundler divides the code by itself.
 */
export async function servePage(module: string): Promise<ServedPage> {
  const folder = mkdtempSync(join(tmpdir(), "trial-"));
  const { build } = await loadVite();
  await build({
    logLevel: "error",
    build: {
      outDir: folder,
      emptyOutDir: true,
      rollupOptions: { input: module, output: { codeSplitting: true } },
    },
  });
  const manifest: unknown = JSON.parse(readFileSync(join(folder, ".vite/manifest.json"), "utf8"));
  const entry = textOf(memberOf(manifest, module), "file");
  const settings = "korvessaSettings = { public: { packages: { logs: { channels: [] } } } }";
  const styles = stylesOf(manifest, module).map((file) => `<link rel="stylesheet" href="/${file}">`);
  const shell = `<!doctype html><link rel="icon" href="data:,">${styles.join("")}<style>${STILL}</style><body><script>${settings}</script><script type="module" src="/${entry}"></script>`;
  let loaded = 0;
  const server = createServer(({ url = "/" }, response) => {
    const body = gzipSync(url.startsWith("/assets/") ? readFileSync(join(folder, url)) : shell);
    const type = TYPES[extname(url)] ?? "text/html";
    if (type === TYPES[".js"]) loaded += body.length;
    response.writeHead(200, { "content-type": type, "content-encoding": "gzip" });
    response.end(body);
  }).listen(0, "127.0.0.1");
  await once(server, "listening");
  const at = server.address();
  return {
    address: `http://127.0.0.1:${typeof at === "object" ? at?.port : ""}`,
    loaded: () => loaded,
    close: () => {
      server.close();
      rmSync(folder, { recursive: true });
    },
  };
}
