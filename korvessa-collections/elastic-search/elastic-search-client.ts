import type { Fields } from "korvessa-platform/ejson";
import { setting, settings } from "korvessa-platform/settings";
import type { Search } from "korvessa-utilities/korvessa-statistics/search";
import type { Client, estypes } from "korvessa-vendor/elasticsearch";

/** In milliseconds. */
const LONGEST_WAIT = 120_000;

/** With it the engine's client answers `{ body, statusCode, … }` instead of the body alone. */
const WHOLE = { meta: true } as const;

type Callback = (error: unknown, response: unknown) => void;

export type SavedDocument = Readonly<Fields & { _id: string }>;
type Saved = Readonly<{ index: string; body: readonly SavedDocument[] }>;

function addressOf(): string | undefined {
  const address = setting("statistics.elasticSearchURI");
  return typeof address === "string" && address ? address : undefined;
}

let client: Promise<Client> | undefined;

async function connect(): Promise<Client> {
  const node = addressOf();
  if (!node) throw new Error("The setting statistics.elasticSearchURI names no search engine");
  const { Client: Engine } = await import("korvessa-vendor/elasticsearch");
  // The queue asks again later, and nobody wants to look at an empty dashboard for long.
  return new Engine({ node, requestTimeout: LONGEST_WAIT, maxRetries: 1 });
}

/** One connection for the whole process. The library is loaded with the first question. */
const connected = (): Promise<Client> =>
  (client ??= connect().catch((error: unknown) => {
    client = undefined;
    throw error;
  }));

const getIndexName = ({ index }: Readonly<{ index: string }>): string => {
  const cluster = setting("clusterName", settings.public);
  return `${typeof cluster === "string" && cluster ? cluster : "dev"}-${index}`;
};

/** An operation answers a promise of the engine's response; whoever passes a callback hears of it there. */
function operation<Argument, Response>(ask: (engine: Client, argument: Argument) => Promise<Response>) {
  function run(argument: Argument): Promise<Response>;
  function run(argument: Argument, callback: Callback): void;
  function run(argument: Argument, callback?: Callback): Promise<Response> | void {
    const response = connected().then((engine) => ask(engine, argument));
    if (!callback) return response;
    response.then(
      (answer) => callback(undefined, answer),
      (error: unknown) => callback(error, { isError: true, error }),
    );
  }
  return run;
}

type Named = Readonly<{ index: string; id: string }>;

/** The search engine. Indexes go by their short names: the cluster's name is put before them here. */
export const ElasticSearchClient = {
  getIndexName,

  /** Whether this installation has a search engine. */
  get isConfigured(): boolean {
    return addressOf() !== undefined;
  },

  /** Stores documents by their ids. Searches find them as soon as this has ended. */
  save: operation((engine, { data }: Readonly<{ data: Saved | readonly Saved[] }>) =>
    engine.bulk(
      {
        refresh: true,
        operations: [data]
          .flat()
          .flatMap(({ index, body }) =>
            body.flatMap(({ _id, ...document }) => [
              { index: { _index: getIndexName({ index }), _id } },
              document,
            ]),
          ),
      },
      WHOLE,
    ),
  ),

  update: operation(
    (
      engine,
      { index, id, body }: Named & Readonly<{ body: Pick<estypes.UpdateRequest, "doc" | "script"> }>,
    ) => engine.update({ index: getIndexName({ index }), id, ...body }, WHOLE),
  ),

  delete: operation((engine, { index, id }: Named) =>
    engine.delete({ index: getIndexName({ index }), id }, WHOLE),
  ),

  deleteByQuery: operation(
    (
      engine,
      { index, query }: Readonly<{ index: string; query: Pick<estypes.DeleteByQueryRequest, "query"> }>,
    ) => engine.deleteByQuery({ index: getIndexName({ index }), ...query }, WHOLE),
  ),

  /** The engine finds out by itself what kind of values each field has. */
  createIndex: operation((engine, { index }: Readonly<{ index: string }>) =>
    engine.indices.create({ index: getIndexName({ index }) }, WHOLE),
  ),

  deleteIndex: operation((engine, { index }: Readonly<{ index: string }>) =>
    engine.indices.delete({ index: getIndexName({ index }) }, WHOLE),
  ),

  get: operation((engine, { index, id }: Named) => engine.get({ index: getIndexName({ index }), id }, WHOLE)),

  search: operation(
    (engine, { index, body }: Readonly<{ index: string; body: Omit<estypes.SearchRequest, "index"> }>) =>
      engine.search({ ...body, index: getIndexName({ index }) }, WHOLE),
  ),

  /** Several searches at once, each a header and a body. Their totals are exact. */
  msearch: operation(
    (engine, { body }: Readonly<{ body: readonly Search[number][]; communityId?: string }>) =>
      engine.msearch(
        {
          searches: body.map((entry) =>
            "index" in entry
              ? { index: getIndexName({ index: entry.index }) }
              : { ...entry, track_total_hits: true },
          ),
        },
        WHOLE,
      ),
  ),

  /** Takes the engine's own parameters, and its full names of indexes. */
  reindex: operation((engine, parameters: estypes.ReindexRequest) => engine.reindex(parameters, WHOLE)),

  /** Takes the engine's own parameters, and its full names of indexes. */
  stats: operation((engine, parameters: estypes.IndicesStatsRequest) =>
    engine.indices.stats(parameters, WHOLE),
  ),
};
