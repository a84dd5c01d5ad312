import { isInternal } from "korvessa-ui/components/shared/app-link-helpers";
import { escapeText, writeElement } from "korvessa-ui/components/shared/editors/meta/serializers/markup";
import { EMAIL_REGEX, URL_REGEX_SOFT } from "korvessa-utilities/constants/url";
import { sortBy } from "korvessa-vendor/lodash";

type Address = Readonly<{ text: string; address: string | undefined }>;

/** Of two with only a comma between them each is one of its own. */
const WITH_SCHEME = /(?<![a-z\d])https?:\/\/(?:(?![,;|]https?:\/\/)[^\s<>"])+/gi;

/** Up to the next blank. Browsers know no longer addresses. */
const restOf = (line: string, start: number): string =>
  /^[^\s<>"]{0,2000}/.exec(line.slice(start))?.[0] ?? "";

const CLOSED_BY = new Map([
  ["(", ")"],
  ["[", "]"],
  ["{", "}"],
]);
const CLOSING = new Set(CLOSED_BY.values());
const ENDS_SENTENCE = /[.,;:!?'’”»“…*。，、！？；：）」]/;

/** The address without what belongs to the sentence around it: its last signs, and a bracket that was opened before. */
function withoutSentence(text: string): string {
  const open: (string | undefined)[] = [];
  let end = 0;
  for (const [index, sign] of text.split("").entries()) {
    if (CLOSING.has(sign) && open.pop() !== sign) break;
    if (CLOSED_BY.has(sign)) open.push(CLOSED_BY.get(sign));
    else if (!ENDS_SENTENCE.test(sign)) end = index + 1;
  }
  return text.slice(0, end);
}

function readWhole(written: string): Address {
  const text = withoutSentence(written);
  return { text, address: URL.canParse(text) ? text : undefined };
}

const readMail = (text: string): Address => ({ text, address: `mailto:${text}` });

/** "at the quay.In spring": a blank is missing, and many short words are also countries. */
const BEGINS_SENTENCE = /^[^/?#]*\.[A-Z][a-z]$/;

/** The pattern knows where a host begins, and not all signs that a path can have. */
function readBare(host: string, rest: () => string): Address {
  if (BEGINS_SENTENCE.test(host)) return { text: host, address: undefined };
  const text = /[/?#]/.test(host) ? withoutSentence(rest()) : host;
  return { text, address: /^[a-z]+:/i.test(host) ? undefined : `https://${text}` };
}

const findAll = (line: string, pattern: RegExp, read: (text: string, rest: () => string) => Address) =>
  [...line.matchAll(pattern)].map(({ index, 0: text }) => ({
    start: index,
    text,
    read: () => read(text, () => restOf(line, index)),
  }));

/** With a path there, an "@" is a part of the path. */
const HAS_PATH = /^[^/@]*\.[^/@]+\//;

/** Where addresses may begin, in their order. */
const findAddresses = (line: string) =>
  sortBy(
    [
      ...findAll(line, WITH_SCHEME, readWhole),
      ...findAll(line, EMAIL_REGEX, readMail).filter(({ text }) => !HAS_PATH.test(text)),
      ...findAll(line, URL_REGEX_SOFT, readBare),
    ],
    "start",
  );

/** A plain text as HTML in which addresses are links. */
export function writeAddresses(line: string): string {
  let written = "";
  let end = 0;
  for (const { start, read } of findAddresses(line)) {
    // A part of the one before, as a host behind an "@".
    if (start < end) continue;
    const { text, address } = read();
    const shown = escapeText(text);
    const target = isInternal(address) ? "" : "_blank";
    written += escapeText(line.slice(end, start));
    written += address ? writeElement("a", { href: address, target }, shown) : shown;
    end = start + text.length;
  }
  return written + escapeText(line.slice(end));
}
