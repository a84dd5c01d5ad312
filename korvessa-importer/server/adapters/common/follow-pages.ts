import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";

type Reading<Page> = Readonly<{
  /** Reads the page of that name; the first one has none. */
  read: (name: string | undefined) => Promise<Page>;
  /** The name of the page after this one; nothing after the last. */
  next: (page: Page) => string | undefined;
  /** Where to begin, if not with the first page. */
  start?: string | undefined;
  /** Only one page. */
  isTest?: boolean;
}>;

/** All pages of a list of which each names the next. A list that leads nowhere, or in circles, is an error. */
export async function followPages<Page>({
  read,
  next,
  start,
  isTest = false,
}: Reading<Page>): Promise<Page[]> {
  const pages: Page[] = [];
  const seen = new Set<string>();
  for (let name = start; ;) {
    const page = await read(name);
    pages.push(page);
    name = isTest ? undefined : next(page);
    if (name === undefined) return pages;
    if (name === "" || seen.has(name))
      throw new ImporterError(
        "Unreadable Answer",
        "There are more pages, but the outside system does not say which",
      );
    seen.add(name);
  }
}
