import { isServer } from "korvessa-platform/environment";
import type { StyleModule } from "korvessa-styles/styles/style-module";
import * as frames from "korvessa-styles/styles/widgets/frames";
import { CodeBundle } from "korvessa-utilities/common/code-bundle";
import { kebabCase } from "korvessa-vendor/lodash";

declare global {
  interface ImportMeta {
    /** The bundler puts what fits the patterns into scripts of their own, and here a function that fetches each. */
    glob<Value>(
      patterns: readonly string[],
      options: Readonly<{ import: "default" }>,
    ): Readonly<Record<string, () => Promise<Value>>>;
  }
}

const present: Record<string, StyleModule | undefined> = { ...frames };

// The server has all from the start.
if (isServer) Object.assign(present, await import("korvessa-styles/styles/widgets"));

const others = isServer
  ? {}
  : import.meta.glob<StyleModule>(["./*/index.ts", "!./{group,group-*,*layout*}/index.ts"], {
      import: "default",
    });
const bundles = new Map<string, CodeBundle | undefined>();

function bundleOf(type: string): CodeBundle | undefined {
  if (!bundles.has(type)) {
    const fetchModule = others[`./${kebabCase(type.replace(/Widget$/, ""))}/index.ts`];
    const bring = async () => void (present[type] = await fetchModule?.());
    bundles.set(type, fetchModule && new CodeBundle(bring));
  }
  return bundles.get(type);
}

/**
 * Fetches the styles of these types in one go; answers nothing when all are there. A page that knows its widgets need
 * not wait until each is drawn. What could not be fetched is left to its own widget.
 */
export function bringStyles(types: Iterable<string>): Promise<unknown> | undefined {
  const wanted = [...new Set(types)].flatMap((type) => bundleOf(type) ?? []);
  const coming = wanted.flatMap((bundle) => (bundle.hasFailed ? [] : (bundle.bring() ?? [])));
  return coming.length > 0 ? Promise.all(coming) : undefined;
}

/**
 * The style module of the widget type whose style settings have this type, if it has one. In the browser it comes with
 * the first widget that needs it. While it is on the way, the promise of its arrival is thrown, as `getCollection`
 * does: containers wait for it and ask again.
 */
export function findStyleModule(type: string): StyleModule | undefined {
  const coming = bundleOf(type)?.bring();
  if (coming) throw coming;
  return present[type];
}
