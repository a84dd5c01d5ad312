import { StatusError } from "korvessa-importer/server/adapters/common/patience";

const isGone = (error: unknown): boolean =>
  error instanceof StatusError && (error.status === 404 || error.status === 410);

/**
 * Asks for the details of each record of a list, one after the other. What was deleted there since is passed over; when
 * nothing of several is there, the reason is another one.
 */
export async function readEach<Item, Details>(
  items: Iterable<Item>,
  read: (item: Item) => Promise<Details>,
): Promise<Details[]> {
  const found: Details[] = [];
  const gone: unknown[] = [];
  for (const item of items)
    try {
      found.push(await read(item));
    } catch (error) {
      if (!isGone(error)) throw error;
      gone.push(error);
    }
  if (found.length === 0 && gone.length > 1) throw gone[0];
  return found;
}
