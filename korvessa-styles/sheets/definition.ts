/**
 * The styles of one kind of element. Properties are written in camel case, lengths in pixels may be numbers, and what
 * has no value is left out. Other entries refine the rule: "&:hover", "& .title", "@media print" …
 */
export interface Rule {
  readonly [property: string]: RuleValue;
  /** Rules whose declarations come before the own ones; of several, a later one wins. */
  readonly extend?: Extended;
}

type Extended = Rule | readonly (Rule | null | undefined)[] | undefined;

export type RuleValue = string | number | boolean | null | Rule | Extended;

/**
 * A style sheet in code: a rule for each part of a view. "@global" holds rules by plain selectors, "@keyframes" and a
 * name an animation by its steps. "@preview" is no style: it tells the editor which settings the sheet shows otherwise.
 */
export type SheetDefinition = Readonly<Record<string, Rule>>;

export const isRule = (value: unknown): value is Rule =>
  typeof value === "object" && value !== null && !Array.isArray(value);
