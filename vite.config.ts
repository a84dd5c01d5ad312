import { builtinModules } from "node:module";
import { defineConfig, type Plugin } from "vite";
import project from "./package.json" with { type: "json" };
import { oneSide } from "./scripts/one-side.ts";

/** Tells pages which files there are, so that they can keep them for times without a connection. */
const listOfFiles: Plugin = {
  name: "list-of-files",
  apply: (_config, { command, isSsrBuild }) => command === "build" && !isSsrBuild,
  generateBundle: {
    // Scripts that hold nothing but styles fall out before.
    order: "post",
    handler(_options, bundle) {
      const files = Object.keys(bundle).filter((name) => name.startsWith("assets/"));
      this.emitFile({ type: "asset", fileName: "files.json", source: JSON.stringify(files) });
    },
  },
};

/**
 * Scripts that do without the others, by the names that they always have. The worker must lie at the root of the site;
 * the server writes the other one into its error pages.
 */
const LONE_SCRIPTS = {
  "sw.js": "app/service-worker.ts",
  "error-pages/error-page.js": "app/error-pages/start.ts",
};

const loneScripts: Plugin = {
  name: "lone-scripts",
  apply: (_config, { command, isSsrBuild }) => command === "build" && !isSsrBuild,
  buildStart() {
    for (const [fileName, id] of Object.entries(LONE_SCRIPTS)) this.emitFile({ type: "chunk", id, fileName });
  },
};

/**
 * What every page of an event begins with comes in two scripts: what opens the connection, and then what draws the page.
 * The bundler would make some two hundred of them, since other pages share parts of it, and each costs a phone half a
 * kilobyte and its turn. The header and the agenda have theirs.
 */
const FIRST_SCRIPTS = [
  { name: "connect", test: /\/imports\/startup\/client\/main\.tsx$/, priority: 5 },
  { name: "first", test: /\/imports\/(startup\/client\/start|routes\/widgets-page)\.tsx$/, priority: 4 },
  { name: "header", test: /\/widgets\/(desktop-header|buttons-navigation)\/[a-z-]+\.ts$/, priority: 3 },
  { name: "programme", test: /\/korvessa-collections\/collections\/programme\.ts$/, priority: 2 },
  { name: "agenda", test: /\/containers\/widgets\/meetings-list\/meetings-list\.ts$/, priority: 1 },
];

/** Browsers that keep out advertisements and social networks judge scripts by their names. These are our own. */
const SUSPECT = /banner|analytics|track|cookie|facebook|twitter|instagram|wall-io/i;

const nameOfScript = ({ name }: Readonly<{ name: string }>): string =>
  `assets/${SUSPECT.test(name) ? "part" : "[name]"}-[hash].js`;

/**
 * What every build has in common. The browser's half and the server's half are two builds of the same modules;
 * `scripts/build.mjs` names what each begins with.
 */
export default defineConfig(({ isSsrBuild }) => ({
  resolve: { tsconfigPaths: true },
  plugins: [oneSide(), loneScripts, listOfFiles],
  define: {
    KORVESSA_SIDE: JSON.stringify(isSsrBuild ? "server" : "client"),
    KORVESSA_VERSION: JSON.stringify(project.version),
  },
  build: isSsrBuild
    ? {
        target: "node20",
        sourcemap: true,
        copyPublicDir: false,
        rollupOptions: {
          output: { entryFileNames: "[name].js" },
          external: [...builtinModules, ...builtinModules.map((name) => `node:${name}`)],
        },
      }
    : {
        manifest: true,
        rollupOptions: { output: { chunkFileNames: nameOfScript, codeSplitting: { groups: FIRST_SCRIPTS } } },
      },
}));
