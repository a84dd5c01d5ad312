import { TOKEN_TYPES } from "korvessa-utilities/constants/tokens";
import type { ComponentToken, PlainToken, Token, TokenOptions } from "korvessa-vendor/slate/nodes";

export const TOKEN = "token";
export const TOKEN_BRACKETS = { LEFT: "{{ ", RIGHT: " }}" } as const;

export type TokenKind = Token["kind"];

type Option = Readonly<{ name: string; defaultValue?: string }>;
type Definition = Readonly<{ name: string; options: readonly Option[] }>;

const CATALOGUE: readonly Readonly<{ kind: TokenKind; types: readonly Definition[] }>[] = [
  { kind: "PLAIN", types: TOKEN_TYPES.PLAIN.types },
  { kind: "COMPONENT", types: TOKEN_TYPES.COMPONENT.types },
];

const definitionOf = (name: string): Definition | undefined =>
  CATALOGUE.flatMap(({ types }) => types).find((type) => type.name === name);

/** The kind of the token with this name; nothing for a name that is none. */
export const getTypeFromSubtype = (name: string): TokenKind | undefined =>
  CATALOGUE.find(({ types }) => types.some((type) => type.name === name))?.kind;

/** The options that a component token can have, in their order. */
export const optionNames = (name: string): string[] =>
  definitionOf(name)?.options.map((option) => option.name) ?? [];

/** The given options, and for the others what the token begins with. */
export function withDefaults(name: string, options: TokenOptions): TokenOptions {
  const defaults = (definitionOf(name)?.options ?? []).flatMap(({ name: option, defaultValue }) =>
    defaultValue === undefined ? [] : [[option, defaultValue]],
  );
  return { content: "", ...Object.fromEntries(defaults), ...options };
}

export const createPlainToken = (subtype: string): PlainToken => ({
  type: TOKEN,
  kind: "PLAIN",
  subtype,
  children: [{ text: `${TOKEN_BRACKETS.LEFT}${subtype}${TOKEN_BRACKETS.RIGHT}` }],
});

export const createComponentToken = (subtype: string, options: TokenOptions): ComponentToken => ({
  type: TOKEN,
  kind: "COMPONENT",
  subtype,
  options,
  children: [{ text: "" }],
});

const PLAIN = /\{\{ ([\w.-]+) \}\}/g;
const { regex, optionsRegex, friendlyRegex } = TOKEN_TYPES.COMPONENT;

export type FoundToken = Readonly<{ start: number; end: number; token: Token }>;

const readOptions = (text: string): TokenOptions =>
  Object.fromEntries([...text.matchAll(optionsRegex)].map(([, , name = "", value = ""]) => [name, value]));

function findAll(text: string, pattern: RegExp, create: (match: RegExpExecArray) => Token): FoundToken[] {
  return [...text.matchAll(pattern)].flatMap((match) =>
    getTypeFromSubtype(match[1] ?? "")
      ? { start: match.index, end: match.index + match[0].length, token: create(match) }
      : [],
  );
}

/** The tokens that are written out in a text, in their order. What names no token stays text. */
export function findTokens(text: string): FoundToken[] {
  if (!/[{<]/.test(text)) return [];
  const plain = findAll(text, PLAIN, ([, name = ""]) => createPlainToken(name));
  const whole = findAll(text, regex, ([, name = "", attributes = "", content = ""]) =>
    createComponentToken(name, { ...readOptions(attributes), content }),
  );
  const short =
    whole.length > 0
      ? []
      : findAll(text, friendlyRegex, ([, name = ""]) => createComponentToken(name, withDefaults(name, {})));
  const components = [...whole, ...short];
  // A plain token may stand within the content of a component.
  const free = plain.filter(
    ({ start }) => !components.some((found) => found.start < start && start < found.end),
  );
  return [...free, ...components].sort((a, b) => a.start - b.start);
}

/** A text in pieces: what is text, and the tokens within. */
export function splitTokens(text: string): (string | Token)[] {
  let end = 0;
  const pieces: (string | Token)[] = [];
  for (const found of findTokens(text)) {
    pieces.push(text.slice(end, found.start), found.token);
    end = found.end;
  }
  return [...pieces, text.slice(end)].filter((piece) => piece !== "");
}
