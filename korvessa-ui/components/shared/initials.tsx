import { clsx } from "korvessa-vendor/clsx";

/** Dark enough for white letters, and easy to tell from each other. */
const COLOURS = [
  "#2f6f5e",
  "#7a4a9e",
  "#a3473a",
  "#2b6199",
  "#8a5a12",
  "#4c6b22",
  "#a13d6d",
  "#47568f",
] as const;

/** The same name always gets the same colour. */
function colourOf(name: string): string {
  let sum = 0;
  for (const letter of name) sum = (31 * sum + (letter.codePointAt(0) ?? 0)) % 1_000_003;
  return COLOURS[sum % COLOURS.length] ?? COLOURS[0];
}

const initialsOf = (names: readonly (string | null | undefined)[]): string =>
  names.map((name) => Array.from(name?.trim() ?? "")[0] ?? "").join("");

type Props = Readonly<{
  names: readonly (string | null | undefined)[];
  className?: string | undefined;
  "data-m"?: string | undefined;
}>;

/** Stands in the place of a picture that nobody has uploaded. Screen readers pass over it: the name follows. */
export const Initials = ({ names, className, ...part }: Props) => (
  <span
    {...part}
    className={clsx("initials", className)}
    style={{ backgroundColor: colourOf(names.join(" ")) }}
    aria-hidden
  >
    {initialsOf(names).toLocaleUpperCase()}
  </span>
);
