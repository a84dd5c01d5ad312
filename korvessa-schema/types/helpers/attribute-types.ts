/*
 * Builds field definitions for style settings: lengths, colors, choices among fixed words, and a
 * length for each of four screen sizes. The builders spread the caller's options last, so an
 * option named like a built-in property replaces it. breakpoints takes its four fields from size,
 * which gets its pattern from sizePattern.
 */
import { type FieldOptions, type OptionalIn, schema, type Schema } from "korvessa-platform/schema/schema";
import { colorRegEx } from "korvessa-utilities/common/regex";
import { escapeRegExp } from "korvessa-vendor/lodash";

type Text = Readonly<{ type: StringConstructor }>;
type OneOfTexts<Allowed extends string> = Text & Readonly<{ allowedValues: readonly Allowed[] }>;
type Styled<Given extends FieldOptions> = Readonly<{ options?: Given }>;

type SizeOptions<Given extends FieldOptions> = Styled<Given> &
  Readonly<{ units?: readonly string[]; digits?: number; extraValues?: readonly string[] }>;

function sizePattern(units: readonly string[], digits: number, extraValues: readonly string[]): RegExp {
  const anyOf = (texts: readonly string[]): string => texts.map(escapeRegExp).join("|");
  // One digit and up to digits - 1 more, each with an optional point before it: with 3 digits,
  // "12.5px" is read as 1, 2, .5 and the unit. This part has no anchors, so "0 10px" passes
  // through its "10px".
  const length = `\\.?\\d(?:\\.?\\d){0,${digits - 1}}(?:${anyOf(units)})`;
  return new RegExp([length, ...extraValues.map(escapeRegExp), "^(?:0|auto|none)$"].join("|"), "i");
}

/** A CSS text that holds a length, or is "0", "auto" or "none". */
export function size<const Given extends FieldOptions = {}>(given?: SizeOptions<Given>): Text & Given;
export function size({
  units = ["em", "px", "%"],
  digits = 3,
  extraValues = [],
  options,
}: SizeOptions<FieldOptions> = {}): Text {
  return { type: String, regEx: sizePattern(units, digits, extraValues), ...options };
}

export function color<const Given extends FieldOptions = {}>(given?: Styled<Given>): Text & Given;
export function color({ options }: Styled<FieldOptions> = {}): Text {
  return { type: String, regEx: colorRegEx, ...options };
}

/**
 * Fixes the words once and returns a builder that takes only options. The const type parameter
 * keeps the words as literals, so the field's type is their union and not string.
 */
function choice<const Allowed extends string>(...allowedValues: readonly Allowed[]) {
  function chosen<const Given extends FieldOptions = {}>(given?: Styled<Given>): OneOfTexts<Allowed> & Given;
  function chosen({ options }: Styled<FieldOptions> = {}): Text {
    return { type: String, allowedValues, ...options };
  }
  return chosen;
}

export const borderStyle = choice("none", "solid", "dashed", "dotted");
export const alignment = choice("left", "center", "right");
export const fontStyle = choice("regular", "light", "bold");

/**
 * The brackets keep a union from being split: only an Optional of exactly false requires the four
 * lengths, while boolean leaves them optional.
 */
type Sizes<Optional> = [Optional] extends [false]
  ? { mobile: string; tablet: string; laptop: string; desktop: string }
  : { [Device in "mobile" | "tablet" | "laptop" | "desktop"]?: string | undefined };

/** One length for each size of screen. */
export function breakpoints<const Given extends FieldOptions = {}>(
  given?: Styled<Given>,
): Readonly<{ type: Schema<Sizes<OptionalIn<Given>>> }> & Given;
export function breakpoints({ options }: Styled<FieldOptions> = {}): Readonly<{ type: Schema<object> }> {
  // The lengths share the object's own setting: an optional object may lack some of them, a
  // required one needs all four. Four digits make room for "1024px".
  const each = size({ digits: 4, options: { optional: options?.optional === true } });
  return { type: schema({ mobile: each, tablet: each, laptop: each, desktop: each }), ...options };
}
