import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import { isEqual } from "korvessa-vendor/lodash";

type Reading = Readonly<{
  /** Reads a page from this place on; the first item has 0. */
  read: (offset: number) => Promise<readonly Fields[]>;
  /** How many items a page has, unless it is the last one. */
  size: number;
  /** Only one page. */
  isTest: boolean;
}>;

/** A list that changes more often while it is read is never whole. */
const MOST_CHANGES = 50;

/**
 * All items of a list that is read from place to place. When one leaves it meanwhile, all after it move up, and another
 * would be passed over: so a page begins with the last item of the one before, or that is read again.
 */
export async function readByOffset({ read, size, isTest }: Reading): Promise<Fields[]> {
  const items: Fields[] = [];
  for (let offset = 0, changes = 0; ;) {
    const page = await read(offset);
    const place = offset === 0 ? 0 : items.findLastIndex((item) => isEqual(item, page[0]));
    if (place >= 0) {
      items.splice(place, Infinity, ...page);
      // Some lists come whole, however long they are.
      if (isTest || page.length !== size) return items;
      offset += size - 1;
    } else if (++changes > MOST_CHANGES)
      throw new ImporterError("Unreadable Answer", "The list has changed again and again while it was read");
    else offset = Math.max(0, offset - size + 1);
  }
}
