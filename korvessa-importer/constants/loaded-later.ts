import type { HookAction } from "korvessa-importer/constants/integrations";
import type { DataFetcher, EventFetcher } from "korvessa-importer/server/adapters/common/data-fetcher";

/** An adapter's code comes with its first use: an installation needs few of them. */
export const fetcher =
  <Name extends string>(load: () => Promise<Readonly<Record<Name, DataFetcher>>>, name: Name): DataFetcher =>
  async (...given) =>
    (await load())[name](...given);

export const eventFetcher =
  <Name extends string>(
    load: () => Promise<Readonly<Record<Name, EventFetcher>>>,
    name: Name,
  ): EventFetcher =>
  async (connection) =>
    (await load())[name](connection);

/** Of which changes an action hears is known at once, what it does only when it has something to do. */
export const action =
  <Name extends string>(
    load: () => Promise<Readonly<Record<Name, HookAction["sync"]>>>,
    name: Name,
  ): HookAction["sync"] =>
  async (write) =>
    (await load())[name](write);
