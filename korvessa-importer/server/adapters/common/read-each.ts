import { StatusError } from "korvessa-importer/server/adapters/common/patience";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";

const isGone = (error: unknown): boolean =>
  error instanceof StatusError && (error.status === 404 || error.status === 410);

/**
 * Finds out whether a record was refused since it was deleted. Some systems say so in an answer like any other, with words
 * of their own: their list is asked again, and no longer names it.
 */
export function deletionFinder(
  listIds: () => Promise<readonly unknown[]>,
): (error: unknown, id: unknown) => Promise<boolean> {
  let ids: readonly unknown[] = [];
  return async (error, id) => {
    if (!(error instanceof ImporterError) || error instanceof StatusError) return false;
    // Of hundreds that were deleted together one list tells.
    if (ids.length === 0 || ids.includes(id)) ids = await listIds();
    // A system that is looked after may answer with empty lists.
    return ids.length > 0 && !ids.includes(id);
  };
}

type Listed<Item> = Readonly<{ idOf: (item: Item) => unknown; list: () => Promise<readonly Item[]> }>;

/**
 * Asks for the details of each record of a list, one after the other. What was deleted there since is passed over; when
 * nothing of several is there, the reason is another one.
 */
export async function readEach<Item, Details>(
  items: Iterable<Item>,
  read: (item: Item) => Promise<Details>,
  { idOf, list }: Listed<Item> = { idOf: (item) => item, list: () => Promise.resolve([]) },
): Promise<Details[]> {
  const isDeleted = deletionFinder(async () => (await list()).map(idOf));
  const found: Details[] = [];
  const gone: unknown[] = [];
  for (const item of items)
    try {
      found.push(await read(item));
    } catch (error) {
      if (!isGone(error) && !(await isDeleted(error, idOf(item)))) throw error;
      gone.push(error);
    }
  if (found.length === 0 && gone.length > 1) throw gone[0];
  return found;
}
