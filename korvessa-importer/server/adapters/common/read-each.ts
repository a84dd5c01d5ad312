import { StatusError } from "korvessa-importer/server/adapters/common/patience";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";

const isGone = (error: unknown): boolean =>
  error instanceof StatusError && (error.status === 404 || error.status === 410);

/**
 * Whether a record was refused since it was deleted. Some systems say so in an answer like any other, with words of their
 * own: their list is asked again, and no longer names it.
 */
export const isUnlisted = async (error: unknown, isListed: () => Promise<boolean>): Promise<boolean> =>
  error instanceof ImporterError && !(error instanceof StatusError) && !(await isListed());

/**
 * Asks for the details of each record of a list, one after the other. What was deleted there since is passed over; when
 * nothing of several is there, the reason is another one.
 */
export async function readEach<Item, Details>(
  items: Iterable<Item>,
  read: (item: Item) => Promise<Details>,
  isListed: (item: Item) => Promise<boolean> = () => Promise.resolve(true),
): Promise<Details[]> {
  const found: Details[] = [];
  const gone: unknown[] = [];
  for (const item of items)
    try {
      found.push(await read(item));
    } catch (error) {
      if (!isGone(error) && !(await isUnlisted(error, () => isListed(item)))) throw error;
      gone.push(error);
    }
  if (found.length === 0 && gone.length > 1) throw gone[0];
  return found;
}
