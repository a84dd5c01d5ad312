/** With what keyboards put in its place. An accent that stands alone is taken apart too. */
export const APOSTROPHES = / \u0301|['`ʻʼ‘’]/g;
/** What keyboards put in the place of a hyphen. */
const HYPHENS = /[\u2010-\u2015]/g;

/**
 * The accents of European letters, and the signs for vowels that Hebrew and Arabic may leave out. Marks of other scripts
 * are letters of their own. The Greek iota below a letter is left, since it becomes one in upper case.
 */
const ACCENTS =
  /[\u0300-\u0344\u0346-\u036f\u0591-\u05bd\u05bf\u05c1\u05c2\u05c4\u05c5\u05c7\u064b-\u065f\u0670]/g;

/** Letters that are typed as others where a keyboard lacks them, though they are none with an accent. */
const LETTERS: Readonly<Record<string, string>> = {
  Æ: "AE",
  Œ: "OE",
  Ø: "O",
  Ł: "L",
  Đ: "D",
  Ð: "D",
  Þ: "TH",
  Ħ: "H",
  Ŧ: "T",
  Ŋ: "N",
  Ə: "E",
  Ɓ: "B",
  Ɗ: "D",
  Ƙ: "K",
  Ƴ: "Y",
};
const OTHER_LETTERS = new RegExp(`[${Object.keys(LETTERS).join("")}]`, "g");

/** All but the backtick of what every keyboard has. */
const PLAIN = /^[\0-_a-\x7f]*$/;

/** A search asks the same text for each of its conditions, and the next one asks it again: folding takes longer. */
const known = new Map<string, string>();
const MOST_CHARACTERS = 1_000_000;
let characters = 0;

const fold = (text: string): string =>
  text
    .normalize("NFKD")
    .replace(APOSTROPHES, "")
    .replace(HYPHENS, "-")
    .replace(ACCENTS, "")
    .toLowerCase()
    .toUpperCase()
    .replace(OTHER_LETTERS, (letter) => LETTERS[letter] ?? letter);

/**
 * A text as searches compare it: the same for each way to type its accents and its upper and lower case, and without
 * apostrophes, which phones have on another page of the keyboard. A part of a text becomes a part of the folded one.
 * Indexes hold folded texts: whoever changes this counts `TEXT_FORM` up.
 */
export function foldedText(text: string): string {
  if (PLAIN.test(text)) return text.toUpperCase().replaceAll("'", "");
  let folded = known.get(text);
  if (folded === undefined) {
    folded = fold(text);
    characters += text.length;
    if (characters > MOST_CHARACTERS) {
      known.clear();
      characters = text.length;
    }
    known.set(text, folded);
  }
  return folded;
}

/** Whether a text contains what somebody has typed to find it, be it with blanks around. */
export const containsText = (text: string | null | undefined, typed: string): boolean =>
  foldedText(text ?? "").includes(foldedText(typed.trim()));
