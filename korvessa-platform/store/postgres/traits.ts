import type { Document, Selector } from "korvessa-platform/documents/types";
import { type Cover, coversOf, visitTexts } from "korvessa-platform/live/interests";
import type { Change } from "korvessa-platform/live/change";
import type { TableLayout } from "korvessa-platform/store/plan";

/**
 * What documents have in common that are searched together: a collection, or a text in one of its searched fields. It is a
 * number, so that many fit into the table of changes. Two that share one by chance count as the same.
 */
export type Trait = number;

/**
 * On what an answer depends: a change concerns it only if its documents had or have all traits of one of these lists.
 */
export type Dependence = readonly (readonly Trait[])[];

/** So many values are told apart when a selector names several. */
const MOST_VALUES = 100;

function traitOf(collection: string, path = "", value = ""): Trait {
  const text = `${collection}/${path}/${value}`;
  let [high, low] = [0xdeadbeef, 0x41c6ce57];
  for (let index = 0; index < text.length; index++) {
    const code = text.charCodeAt(index);
    high = Math.imul(high ^ code, 2654435761);
    low = Math.imul(low ^ code, 1597334677);
  }
  high = Math.imul(high ^ (high >>> 16), 2246822507) ^ Math.imul(low ^ (low >>> 13), 3266489909);
  low = Math.imul(low ^ (low >>> 16), 2246822507) ^ Math.imul(high ^ (high >>> 13), 3266489909);
  return (high & 0x1fffff) * 2 ** 32 + (low >>> 0);
}

/** The fields whose texts are traits: all servers know them by the layout that they share. */
const searchedPaths = ({ plan }: TableLayout): readonly string[] => ["_id", ...plan.columns, ...plan.list];

export function dependenceOf(layout: TableLayout, collection: string, selector: Selector): Dependence {
  const paths = new Set(searchedPaths(layout));
  const isKnown = (cover: Cover) => cover.every(({ path }) => paths.has(path));
  const covers = [...coversOf(selector, (cover) => (isKnown(cover) ? cover.length : Infinity))].filter(
    isKnown,
  );
  const toTraits = (cover: Cover) => cover.map(({ path, value }) => traitOf(collection, path, value));
  const common = [traitOf(collection), ...covers.filter(({ length }) => length === 1).flatMap(toTraits)];
  const [fewest] = covers
    .filter(({ length }) => length !== 1 && length <= MOST_VALUES)
    .toSorted((one, other) => one.length - other.length);
  return fewest ? toTraits(fewest).map((trait) => [...common, trait]) : [common];
}

/** The traits of a document before and after a change. */
export function traitsOf(layout: TableLayout, { collection, before, after }: Change): Set<Trait> {
  const traits = new Set([traitOf(collection)]);
  for (const path of searchedPaths(layout)) {
    const add = (text: string) => traits.add(traitOf(collection, path, text));
    const look = (document: Document | undefined) =>
      document && visitTexts(document, path.split("."), 0, add);
    look(before);
    look(after);
  }
  return traits;
}

/** Whether a change with these traits concerns what depends so. */
export const concerns = (traits: ReadonlySet<Trait>, dependence: Dependence): boolean =>
  dependence.some((needed) => needed.every((trait) => traits.has(trait)));
