import { readFileSync } from "node:fs";
import type { IncomingHttpHeaders } from "node:http";
import { join } from "node:path";
import { settings } from "korvessa-platform/settings";
import { browserName } from "korvessa-platform/web/browser-name";

/** What a page is made for, and what may be added to it before it leaves. */
export interface PageSink {
  readonly request: Readonly<{
    headers: IncomingHttpHeaders;
    path: string;
    /** Path and query. */
    url: string;
    userAgent: string;
    browser: Readonly<{ name: string }>;
  }>;
  /** Adds markup to the page's head, as it stands: whoever calls it escapes what came from outside. */
  readonly appendToHead: (html: string) => void;
  /** Adds markup before the element in which the client draws: what can be read until it does. */
  readonly appendToBody: (html: string) => void;
  /** Has a module of the client fetched that its script is going to ask for: "imports/ui/home.tsx". */
  readonly preload: (module: string) => void;
  /** Sends the page with status 404: what it is going to show is that there is nothing at this address. */
  readonly markMissing: () => void;
  /** Sends the browser elsewhere, with status 302, instead of the page. */
  readonly redirect: (address: string) => void;
}

export type PageStep = (sink: PageSink) => void | Promise<void>;

const steps: PageStep[] = [];

/** In milliseconds. Pages are made one after the other: one whose step gets no answer keeps the others for no longer. */
const LONGEST_STEP = 2000;

async function inTime(step: Promise<void>): Promise<void> {
  let timer: NodeJS.Timeout | undefined;
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error("A step of this page has waited for too long")), LONGEST_STEP);
  });
  await Promise.race([step, late]).finally(() => clearTimeout(timer));
}

/** Lets a module have its say on each page that is sent. The steps run in the order in which they were added. */
export function onPage(step: PageStep): void {
  steps.push(step);
}

const ESCAPES: Readonly<Record<string, string>> = {
  "<": "\\u003c",
  ">": "\\u003e",
  "&": "\\u0026",
  "\u2028": "\\u2028",
  "\u2029": "\\u2029",
};

/** A value as it may stand inside a script element: no text in it can end the element. */
export const toScriptValue = (value: unknown): string =>
  JSON.stringify(value).replace(/[<>&\u2028\u2029]/g, (character) => ESCAPES[character] ?? "");

type Chunk = Readonly<{
  file: string;
  css?: readonly string[];
  imports?: readonly string[];
  isEntry?: boolean;
}>;
type Manifest = Readonly<Record<string, Chunk>>;

/** The scripts and styles of a module and of all that it begins with. */
function filesOf(manifest: Manifest, name: string): Readonly<{ scripts: Set<string>; styles: Set<string> }> {
  const scripts = new Set<string>();
  const styles = new Set<string>();
  const visit = (visited: string): void => {
    const chunk = manifest[visited];
    if (!chunk || scripts.has(chunk.file)) return;
    scripts.add(chunk.file);
    chunk.imports?.forEach(visit);
    chunk.css?.forEach((file) => styles.add(file));
  };
  visit(name);
  return { scripts, styles };
}

const toPreload = (file: string): string => `<link rel="modulepreload" href="/${file}">`;

/** The elements that load the client: its styles, its script, and early all that the script begins with. */
function clientElements(manifest: Manifest): (modules: Iterable<string>) => string {
  // A worker is an entry too; it lies outside of the folder of the page's own files.
  const isPageEntry = ({ isEntry, file }: Chunk): boolean => isEntry === true && file.startsWith("assets/");
  const entry = Object.keys(manifest).find((name) => manifest[name] && isPageEntry(manifest[name]));
  if (!entry) throw new Error("The client's build has no entry");
  const { scripts, styles } = filesOf(manifest, entry);
  const [main, ...others] = scripts;
  return (modules) => {
    const later = new Set([...modules].flatMap((name) => [...filesOf(manifest, name).scripts]));
    return [
      ...[...styles].map((file) => `<link rel="stylesheet" href="/${file}">`),
      ...others.map(toPreload),
      `<script type="module" src="/${main}"></script>`,
      ...[...later].filter((file) => !scripts.has(file)).map(toPreload),
    ].join("\n");
  };
}

const readManifest = (clientFolder: string): Manifest =>
  JSON.parse(readFileSync(join(clientFolder, ".vite/manifest.json"), "utf8"));

const givenSettings = (): string =>
  `<script>korvessaSettings = ${toScriptValue({ public: settings.public })}</script>`;

const VIEWPORT = `<meta name="viewport" content="width=device-width, initial-scale=1">`;

/**
 * Where the client draws. The service workers of earlier versions know a page by `<div id="app">` and put it in the place
 * of the one that they keep, though its files have still to come: this one they leave to the worker that it brings.
 */
const PLACE = `<div class="app" id="app"></div>`;

const toHtml = (head: readonly string[], body: readonly string[] = []): string =>
  [
    `<!doctype html>`,
    `<html lang="en">`,
    `<head>`,
    `<meta charset="utf-8">`,
    ...head,
    `</head>`,
    `<body>${body.join("\n")}${PLACE}</body>`,
    `</html>`,
  ].join("\n");

const MOST_PAGES = 50;

/**
 * Puts pages together. Most requests are for a page that others have just had: they get the very same text, of which is
 * known by then how it is packed.
 */
class PageTexts {
  readonly #known = new Map<number, Readonly<{ parts: readonly string[]; html: string }>>();

  of(head: readonly string[], body: readonly string[]): string {
    const parts = [...head, "", ...body];
    const length = parts.reduce((sum, part) => sum + part.length, 0);
    const known = this.#known.get(length);
    const isSame =
      known?.parts.length === parts.length && known.parts.every((part, index) => part === parts[index]);
    if (isSame) return known.html;
    if (this.#known.size >= MOST_PAGES) this.#known.clear();
    const html = toHtml(head, body);
    this.#known.set(length, { parts, html });
    return html;
  }
}

/**
 * The page of the phone app, which lies on the phone beside the client's files. The app's shell offers itself by a
 * script of its own. The body is shown until the client has drawn something.
 */
export const phonePage = (clientFolder: string, body: string): string =>
  toHtml(
    [
      VIEWPORT,
      `<script src="/cordova.js"></script>`,
      givenSettings(),
      clientElements(readManifest(clientFolder))([]),
    ],
    [body],
  );

export type Page = Readonly<{ html: string; status: number } | { redirect: string }>;

/** Makes the pages around one build of the client. */
export function pageMaker(
  clientFolder: string,
): (url: string, headers: IncomingHttpHeaders) => Promise<Page> {
  const client = clientElements(readManifest(clientFolder));
  const given = givenSettings();
  const texts = new PageTexts();
  return async (url, headers) => {
    const head: string[] = [];
    const body: string[] = [];
    const modules = new Set<string>();
    let elsewhere: string | undefined;
    let status = 200;
    const userAgent = headers["user-agent"] ?? "";
    const sink: PageSink = {
      request: {
        headers,
        url,
        path: url.replace(/\?.*$/s, ""),
        userAgent,
        browser: { name: browserName(userAgent) },
      },
      appendToHead: (html) => void head.push(html),
      appendToBody: (html) => void body.push(html),
      preload: (module) => void modules.add(module),
      markMissing: () => void (status = 404),
      redirect: (address) => (elsewhere = address),
    };
    for (const step of steps) {
      const waiting = step(sink);
      if (waiting) await inTime(waiting);
      if (elsewhere !== undefined) return { redirect: elsewhere };
    }
    const elements = [
      VIEWPORT,
      // Keeps the browser from asking for an icon; a site's own one comes later and holds over it.
      `<link rel="icon" href="data:,">`,
      given,
      ...head,
      client(modules),
    ];
    return { html: texts.of(elements, body), status };
  };
}
