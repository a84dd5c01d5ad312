import { defineFactory } from "korvessa-utilities/common/factories";
import type { Factory } from "korvessa-vendor/factory";

const KEYS = [
  "accountId",
  "communityId",
  "eventApp",
  "labelSetId",
  "layoutId",
  "mainLayout",
  "mode",
  "pageId",
  "parentId",
  "peopleIds",
  "personId",
  "siteId",
  "theme",
  "tree",
  "userId",
  "website",
  "widgetConfigId",
] as const;

type Mode = "build" | "create";

/** Where a document belongs. The root of a tree hands it down to all documents in it. */
export type Scope = Readonly<Partial<Record<Exclude<(typeof KEYS)[number], "mode">, unknown>>> &
  Readonly<{ mode?: Mode }>;

/** Each part of the scope is an option by itself: one that is given holds for this document alone. */
const scopeable = KEYS.reduce(
  (factory, key) => factory.option(key, ["scope"], (scope: Scope) => scope[key]),
  defineFactory().option("scope", ["scope"], (scope: Scope = {}) => ({ mode: "build", ...scope })),
);

export default scopeable;

/** Builds a document that belongs to another one, or has it created, as the scope says. */
export function buildNested(
  factory: Factory,
  scope: Scope,
  attributes: Record<string, unknown> = {},
  options: Record<string, unknown> = {},
): Record<string, unknown> {
  const { mode = "build" } = scope;
  if (mode !== "build" && mode !== "create")
    throw new Error(`Documents are built in mode "build" or "create", not "${String(mode)}"`);
  return factory[mode](attributes, { ...options, scope });
}
