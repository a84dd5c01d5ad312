import type NavLink from "korvessa-collections/models/nav-link";
import { sortBy } from "korvessa-vendor/lodash";

type Link = Pick<NavLink, "_id" | "position" | "parentId" | "isParent">;

const positionOf = ({ position }: Link): number => position ?? 0;

/**
 * The links of a menu in rows: each by itself, and those of one group side by side. A row stands where its link does, or
 * its group; where the group is not among the links, where the first of them does.
 */
export function rowsOf<Each extends Link>(links: readonly Each[]): readonly (readonly Each[])[] {
  const sorted = sortBy(links, positionOf);
  const groups = new Map(
    sorted.filter(({ isParent }) => isParent).map((link) => [link._id, positionOf(link)]),
  );
  const rows = new Map<string, Readonly<{ position: number; links: Each[] }>>();
  for (const link of sorted) {
    if (link.isParent) continue;
    const { _id, parentId } = link;
    const key = parentId ?? _id;
    const row = rows.get(key) ?? { position: groups.get(key) ?? positionOf(link), links: [] };
    row.links.push(link);
    rows.set(key, row);
  }
  return sortBy([...rows.values()], ({ position }) => position).map((row) => row.links);
}
