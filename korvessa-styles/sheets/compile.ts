import { declarationOf } from "korvessa-styles/sheets/declarations";
import { isRule } from "korvessa-styles/sheets/definition";
import type { Rule, RuleValue, SheetDefinition } from "korvessa-styles/sheets/definition";

/** A rule of which what it extends has become a part. */
type Merged = { [key: string]: Merged | string | number };

function merge(merged: Merged, rule: Rule): Merged {
  const { extend } = rule;
  for (const extended of isRule(extend) ? [extend] : (extend ?? [])) if (extended) merge(merged, extended);
  for (const key of Object.keys(rule)) {
    const value: RuleValue | undefined = rule[key];
    if (key === "extend") continue;
    if (isRule(value)) {
      const present = merged[key];
      merged[key] = merge(typeof present === "object" ? present : {}, value);
    } else if (typeof value === "number" || (typeof value === "string" && value !== "")) {
      // The own declaration moves behind the extended ones: "background" has to undo their "backgroundColor".
      delete merged[key];
      merged[key] = value;
    }
  }
  return merged;
}

const SIZE_CONDITION = /\[(min|max)-width~="([\d.]+)px"\]/;

/** By this, rules for narrow elements come after those for wider ones, and for wide elements after less wide ones. */
function tightness(key: string): number {
  const [, bound, size] = SIZE_CONDITION.exec(key) ?? [];
  if (!bound) return -Infinity;
  return bound === "max" ? -Number(size) : Number(size);
}

const COMMA = /,(?![^([]*[)\]])/;

function selectorsWithin(parents: readonly string[], key: string): readonly string[] {
  const within = (parent: string, part: string): string =>
    part.includes("&") ? part.replaceAll("&", parent) : `${parent} ${part}`;
  const parts = key.includes(",") ? key.split(COMMA).map((part) => part.trim()) : [key];
  return parents.length === 0
    ? parts
    : parents.flatMap((parent) => parts.map((part) => within(parent, part)));
}

function write(selectors: readonly string[], rule: Merged): string {
  let declarations = "";
  const nested: string[] = [];
  for (const key of Object.keys(rule)) {
    const value = rule[key];
    if (typeof value === "object") nested.push(key);
    else declarations += declarationOf(key, value);
  }
  let text = declarations && selectors.length > 0 ? `${selectors.join()}{${declarations}}` : declarations;
  if (nested.some((key) => SIZE_CONDITION.test(key))) nested.sort((a, b) => tightness(a) - tightness(b));
  for (const key of nested) {
    const value = rule[key];
    if (typeof value === "object") text += writeNested(selectors, key, value);
  }
  return text;
}

function writeNested(selectors: readonly string[], key: string, rule: Merged): string {
  if (key === "@global") return write(selectors, rule);
  if (!key.startsWith("@")) return write(selectorsWithin(selectors, key), rule);
  const text = write(key.startsWith("@keyframes") ? [] : selectors, rule);
  return text && `${key}{${text}}`;
}

export type CompiledSheet = Readonly<{
  text: string;
  /** The generated classes by the names of the parts. */
  classes: Readonly<Record<string, string>>;
}>;

/**
 * Makes CSS of a sheet. Rules keep the order in which they are written, with one exception: of several conditions on
 * an element's width that hold, the tightest wins, wherever it stands.
 */
export function compileSheet(
  definition: SheetDefinition,
  nameClass: (part: string) => string,
): CompiledSheet {
  const classes: Record<string, string> = {};
  let text = "";
  for (const [name, rule] of Object.entries(definition)) {
    if (name === "@preview") continue;
    if (name.startsWith("@")) text += writeNested([], name, merge({}, rule));
    else {
      const className = nameClass(name);
      classes[name] = className;
      text += write([`.${className}`], merge({}, rule));
    }
  }
  return { text, classes };
}
