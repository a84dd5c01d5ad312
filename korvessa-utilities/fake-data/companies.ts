/*
 * Makes up company and product names from random draws. The functions themselves are listed under
 * the tags, not their results, so that each call can draw anew.
 */
import { listOf } from "korvessa-utilities/fake-data/list";
import { lastName } from "korvessa-utilities/fake-data/names";
import type { TaggedValue } from "korvessa-utilities/lib/tagged-values";
import { sample } from "korvessa-vendor/lodash";

/**
 * The test of companies names these four endings, so a new one must be added there too.
 */
const SUFFIXES = ["Inc", "and Sons", "LLC", "Group"];
const ADJECTIVES = listOf(
  "Compact, Durable, Elegant, Ergonomic, Handmade, Lightweight, Practical, Refined, Smart",
);
const MATERIALS = listOf("Bamboo, Ceramic, Concrete, Cotton, Glass, Granite, Leather, Steel, Wooden");
const PRODUCTS = listOf("Backpack, Bench, Bicycle, Chair, Clock, Keyboard, Lamp, Notebook, Table, Umbrella");

export const companyName = (): string => `${lastName()} ${sample(SUFFIXES)}`;
/**
 * One word from each list in turn, such as "Smart Steel Lamp".
 */
export const productName = (): string =>
  [ADJECTIVES, MATERIALS, PRODUCTS].map((words) => sample(words)).join(" ");

type Tag = "company" | "companyName" | "commerce" | "productName";

/** Companies, and what they sell. */
const companies: readonly TaggedValue<Tag, string>[] = [
  { tags: ["commerce", "productName"], value: productName },
  { tags: ["company", "companyName"], value: companyName },
];

export default companies;
