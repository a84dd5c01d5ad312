import type { OutgoingRequest } from "korvessa-importer/server/adapters/common/request";
import { attempt, sortBy, uniq } from "korvessa-vendor/lodash";
import { decode, encode } from "korvessa-vendor/html-entities";

/** What is shorter stands in any text by chance. */
const SHORTEST = 4;

const decoded = (text: string): string => {
  const plain = attempt(decodeURIComponent, text);
  return typeof plain === "string" ? plain : text;
};

function textsInJson(text: string): string[] {
  const texts: string[] = [];
  attempt(JSON.parse, text, (_name: string, value: unknown) => {
    if (typeof value === "string") texts.push(value);
    return value;
  });
  return texts;
}

const groupsOf = (text: string, pattern: RegExp): string[] =>
  [...text.matchAll(pattern)].map(([, group = ""]) => group);

/** The values in a body: those of JSON, the texts of XML, or those of a form. */
function valuesIn(body: string): string[] {
  if (/^\s*[[{]/.test(body)) return textsInJson(body);
  if (/^\s*</.test(body)) return groupsOf(body, />([^<]+)</g).map(decode);
  return groupsOf(body, /=([^&]*)/g).map(decoded);
}

type Sent = OutgoingRequest & Readonly<{ hasSecretPath?: boolean }>;

function sentIn({ url, headers = {}, qs = {}, form = {}, body = "", hasSecretPath }: Sent): string[] {
  const { pathname, searchParams } = new URL(url);
  const values = [...Object.values(headers), ...Object.values(qs), ...Object.values(form)].map(String);
  // A header holds its kind beside the key, as in "Bearer …".
  const parts = values.flatMap((value) => value.split(" "));
  return [
    ...[...values, ...parts, ...searchParams.values(), ...valuesIn(body)],
    ...(hasSecretPath ? pathname.split("/").map(decoded) : []),
  ];
}

/** What a system says of a request. Some repeat it on their error pages, and with it the keys that it holds. */
export function withoutSent(text: string, request: Sent): string {
  const values = sentIn(request).filter(({ length }) => length >= SHORTEST);
  const written = values.flatMap((value) => [value, encode(value), encodeURIComponent(value)]);
  return sortBy(uniq(written), ({ length }) => -length).reduce(
    (rest, value) => rest.replaceAll(value, "…"),
    text,
  );
}
