/*
 * Makes up domains, email addresses, user names, passwords and colours, and lists the functions
 * under tags. Names are drawn from the names module, though callers may give their own for
 * addresses and user names. They are then fitted to their use: `email` makes a slug of them, while
 * domains and user names drop apostrophes, so O'Brien may give `obrien.com`.
 */
import * as people from "korvessa-utilities/fake-data/names";
import type { TaggedValue } from "korvessa-utilities/lib/tagged-values";
import { random, sample } from "korvessa-vendor/lodash";
import slug from "korvessa-vendor/slugs";

const DOMAIN_SUFFIXES = ["com", "biz", "info", "name", "net", "org"];
/** Nobody has an address there: no mail to a sample reaches a stranger. */
const EMAIL_PROVIDERS = ["example.com", "example.net", "example.org"];

const VOWEL = /^[aeiou]$/i;
const CONSONANT = /^[b-df-hj-np-tv-z]$/i;

type Names = Readonly<{ firstName?: string; lastName?: string }>;

export const domainName = (): string =>
  `${people
    .lastName()
    .replace(/[\\~#&*{}/:<>?|"']/g, "")
    .toLowerCase()}.${sample(DOMAIN_SUFFIXES)}`;

export const email = ({
  firstName = people.firstName(),
  lastName = people.lastName(),
  provider = sample(EMAIL_PROVIDERS),
}: Names & Readonly<{ provider?: string | undefined }> = {}): string =>
  `${slug(`${firstName} ${lastName}`)}@${provider}`;

export function generateUserName({
  firstName = people.firstName(),
  lastName = people.lastName(),
}: Names = {}): string {
  // 0 gives the first name and a number, 1 both names alone, 2 both names and a number, such as
  // `Ana_Silva42`.
  const kind = random(0, 2);
  const name = kind === 0 ? firstName : `${firstName}${sample([".", "_"])}${lastName}`;
  return `${name}${kind === 1 ? "" : random(0, 99_999)}`.replace(/[' ]/g, "");
}

type Password = Readonly<{ len?: number; memorable?: boolean; pattern?: RegExp; prefix?: string }>;

/** For samples alone: whoever knows the generator can guess it. */
export function password({
  len = 15,
  memorable = false,
  pattern = /\w/,
  prefix = "",
}: Password = {}): string {
  // The prefix counts towards `len` but is never cut: "abcdef" with a length of 3 comes back
  // whole.
  let text = prefix;
  while (text.length < len) {
    // Characters that do not fit are thrown away and drawn again, so `pattern` must match at least
    // one character with a code from 33 to 127, or the loop would not end.
    const drawn = String.fromCharCode(random(33, 127));
    const character = memorable ? drawn.toLowerCase() : drawn;
    // Vowels and consonants take turns. An empty text does not end in a consonant, so it begins
    // with one, and fifteen letters make seven pairs and one more consonant.
    const wanted = CONSONANT.test(text.slice(-1)) ? VOWEL : CONSONANT;
    // A pattern that remembers its last match would skip every other character.
    if (memorable ? wanted.test(character) : character.search(pattern) >= 0) text += character;
  }
  return text;
}

/**
 * Each base goes from 0 to 255. With 0 a part lies between 00 and 80, with 255 between 7f and ff;
 * a greater base could need three digits.
 */
type Base = Readonly<{ baseRed255?: number; baseGreen255?: number; baseBlue255?: number }>;

/** A random colour, half of which comes from the base. */
export const color = ({ baseRed255 = 0, baseGreen255 = 0, baseBlue255 = 0 }: Base = {}): string =>
  `#${[baseRed255, baseGreen255, baseBlue255]
    .map((base) =>
      Math.floor((random(0, 256) + base) / 2)
        .toString(16)
        .padStart(2, "0"),
    )
    .join("")}`;

type Tag = "internet" | "domainName" | "email" | "password" | "generateUserName" | "color";

/** What people are called on the network. */
const internet: readonly TaggedValue<Tag, string>[] = [
  { tags: ["internet", "domainName"], value: domainName },
  { tags: ["internet", "email"], value: email },
  { tags: ["internet", "password"], value: password },
  { tags: ["internet", "generateUserName"], value: generateUserName },
  { tags: ["internet", "color"], value: color },
];

export default internet;
