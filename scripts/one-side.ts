import { readdirSync, readFileSync } from "node:fs";
import { dirname, join, resolve } from "node:path";
import type { Plugin } from "vite";

const SOURCE_FOLDERS = /^(korvessa-.*|imports|app)$/;
const SOURCE = /\.tsx?$/;
const TEST = /\.(test|bench)\.tsx?$/;

/** `import "x"` and `import("x")`, but not `import { a } from "x"`. */
const ALONE = /\bimport\s*\(?\s*"([^"]+)"/g;

const withoutEnding = (path: string): string => path.replace(SOURCE, "").replace(/\/index$/, "");

/** The modules that somebody loads for what they do, not for what they give. */
function loadedForEffect(root: string): ReadonlySet<string> {
  const found = new Set<string>();
  for (const folder of readdirSync(root).filter((name) => SOURCE_FOLDERS.test(name)))
    for (const name of readdirSync(join(root, folder), { recursive: true, encoding: "utf8" })) {
      if (!SOURCE.test(name) || TEST.test(name)) continue;
      const path = join(root, folder, name);
      for (const [, specifier = ""] of readFileSync(path, "utf8").matchAll(ALONE))
        found.add(withoutEnding(resolve(specifier.startsWith(".") ? dirname(path) : root, specifier)));
    }
  return found;
}

const SIDES: Readonly<Record<string, string>> = {
  isServer: 'KORVESSA_SIDE === "server"',
  isClient: 'KORVESSA_SIDE === "client"',
};
const IMPORT = /import\s*\{([^}]*)\}\s*from\s*"korvessa-platform\/environment";/;

/**
 * Writes the side's constants out in each module. The bundler drops what stands behind `if (isServer)` before it
 * follows a module's imports only when it need not look into another module for the answer.
 */
function writeOutSide(code: string): string {
  return code.replace(IMPORT, (statement, list: string) => {
    const names = list.split(",").flatMap((name) => name.trim() || []);
    const others = names.filter((name) => !SIDES[name]);
    return [
      ...names.flatMap((name) => (SIDES[name] ? `const ${name} = ${SIDES[name]};` : [])),
      ...(others.length > 0 ? [`import { ${others.join(", ")} } from "korvessa-platform/environment";`] : []),
      // The lines below keep their numbers.
      statement.replace(/[^\n]/g, ""),
    ].join(" ");
  });
}

/**
 * Keeps a page free of the other side's code. A module of which nothing is used stays out with all that it imports,
 * unless somebody loads it by its name alone: `import "korvessa-collections/collections/labels/labels"`.
 */
export function oneSide(): Plugin {
  let root = "";
  let isPage = false;
  let effective: ReadonlySet<string> = new Set();
  return {
    name: "one-side",
    apply: "build",
    enforce: "pre",
    configResolved(config) {
      root = config.root;
      isPage = !config.build.ssr;
    },
    buildStart() {
      effective = loadedForEffect(root);
    },
    transform: {
      filter: { id: { include: SOURCE, exclude: /node_modules/ } },
      handler(code, id) {
        const isIdle = isPage && !effective.has(withoutEnding(id)) && !this.getModuleInfo(id)?.isEntry;
        return { code: writeOutSide(code), map: null, ...(isIdle && { moduleSideEffects: false }) };
      },
    },
  };
}
