/*
 * Answers HTTP requests as a search engine would, with indexes kept in maps. TestEngine turns a
 * request into a method with an action, carries it out on an Index and sends the result as JSON.
 * An Index learns the kind of each field as documents come in, and queries and aggregations depend
 * on those kinds. Whatever doesn't fit throws a Refusal, which becomes an error answer for the
 * whole request or, in bulk and multiple searches, for the one item.
 */
import { once } from "node:events";
import { createServer, type IncomingMessage } from "node:http";
import type { AddressInfo } from "node:net";
import { text } from "node:stream/consumers";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { chunk, get, groupBy, sortBy, uniq } from "korvessa-vendor/lodash";

/**
 * A search engine for tests: the part of the protocol that this system uses, over documents in memory. As the real one
 * does, it decides by the first value what kind of values a field has, takes texts apart into words, and refuses
 * whatever does not fit. So a wrong question gets no answer, or a wrong one.
 */

type Kind = "text" | "date" | "number" | "boolean";
type Stored = Readonly<{ _id: string; source: Fields }>;

/**
 * An expected error of the protocol. Any other exception is a mistake in the test engine and is
 * not turned into an answer.
 */
class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly type: string,
    reason = type,
  ) {
    super(reason);
  }

  /**
   * The status is part of the body: the server takes the HTTP status from it, and bulk items carry
   * it as their own.
   */
  get body() {
    return { error: { type: this.type, reason: this.message }, status: this.status };
  }
}

const DATE = /^\d{4}-\d\d-\d\d(T[\d:.]+(Z|[+-]\d\d:\d\d))?$/;
const DAY = 86_400_000;
/**
 * Above this number a search gives the total as a lower bound, unless exact counting is asked for.
 */
const TOTAL_WITHOUT_TRACKING = 10_000;

/**
 * Objects as values are refused, so documents have to be flat, with lists at most.
 */
function kindOf(value: unknown): Kind {
  if (typeof value === "string") return DATE.test(value) ? "date" : "text";
  if (typeof value === "number") return "number";
  if (typeof value === "boolean") return "boolean";
  throw new Refusal(400, "document_parsing_exception", `unexpected ${typeof value}`);
}

/**
 * Splits at whatever is not a letter, digit or underscore: "Summer-Fair 24" gives summer, fair and
 * 24.
 */
const wordsOf = (value: unknown): readonly string[] =>
  String(value)
    .toLowerCase()
    .match(/[\p{L}\p{N}_]+/gu) ?? [];

/** Empty lists and null count as no value at all. */
const valuesIn = (source: Fields, field: string): unknown[] =>
  [source[field]].flat().filter((value) => value !== null && value !== undefined);

/**
 * Clauses have the form of an object with a single key, such as { match: {...} }. None or several
 * are refused.
 */
const entryOf = (value: unknown): readonly [string, unknown] => {
  const entries = isFields(value) ? Object.entries(value) : [];
  const [entry] = entries;
  if (!entry || entries.length > 1) throw new Refusal(400, "parsing_exception", JSON.stringify(value));
  return entry;
};

/** How far the clocks of a time zone are ahead, in milliseconds. */
function offsetAt(time: number, timeZone: string): number {
  // The Swedish format writes 2024-01-31 13:00:00, which becomes an ISO time with just a T and a
  // Z.
  const clock = new Intl.DateTimeFormat("sv", { timeZone, dateStyle: "short", timeStyle: "medium" }).format(
    time,
  );
  // Reads the local clock as if it were UTC and subtracts the real time. At 12:00 UTC a clock
  // showing 13:00 gives 3,600,000. The time is cut to whole seconds because the clock shows none
  // smaller.
  return Date.parse(`${clock.replace(" ", "T")}Z`) - Math.floor(time / 1000) * 1000;
}

class Index {
  readonly kinds = new Map<string, Kind>();
  readonly documents = new Map<string, Fields>();

  store(_id: string, source: Fields): void {
    // Kinds are worked out before anything is kept, so an object among the values is refused
    // first.
    const kinds = Object.keys(source).flatMap((field) =>
      valuesIn(source, field).map((value) => [field, kindOf(value)] as const),
    );
    for (const [field, kind] of kinds) {
      const known = this.kinds.get(field) ?? kind;
      // A text field takes values of any kind. A number field that gets "one" refuses the
      // document.
      if (known !== kind && known !== "text")
        throw new Refusal(400, "document_parsing_exception", `failed to parse field [${field}]`);
      this.kinds.set(field, known);
    }
    this.documents.set(_id, source);
  }

  /** The field's values as they are grouped and sorted; a text cannot be, but for its second copy as a whole. */
  #groupable(source: Fields, path: string): unknown[] {
    const field = path.replace(/\.keyword$/, "");
    // A text can be grouped by its .keyword path alone, and for other kinds that path has no
    // values.
    const kind = this.kinds.get(field);
    if (kind === "text" && field === path)
      throw new Refusal(400, "illegal_argument_exception", `Fielddata is disabled on [${path}]`);
    return kind !== "text" && field !== path ? [] : valuesIn(source, field);
  }

  find(query: unknown): Stored[] {
    return [...this.documents]
      .map(([_id, source]) => ({ _id, source }))
      .filter((document) => this.#matches(document, query));
  }

  #matches(document: Stored, clause: unknown): boolean {
    const [name, operand] = entryOf(clause);
    const { source } = document;
    if (name === "bool") return this.#matchesAll(document, operand);
    if (name === "ids") return Object(operand).values.includes(document._id);
    // For exists, the operand is { field: name }, so here the name of the field is in wanted.
    const [field, wanted] = entryOf(operand);
    if (name === "exists") return valuesIn(source, String(wanted).replace(/\.keyword$/, "")).length > 0;
    const values = valuesIn(source, field);
    // On texts one common word is enough: "red apple" matches "green apple". Other kinds need an
    // equal value.
    if (name === "match")
      return this.kinds.get(field) === "text"
        ? values.some((value) => wordsOf(value).some((word) => wordsOf(wanted).includes(word)))
        : values.includes(wanted);
    if (name !== "range") throw new Refusal(400, "parsing_exception", `unknown query [${name}]`);
    // Dates are compared in milliseconds, the limits as well as the values.
    const toNumber = (value: unknown) =>
      this.kinds.get(field) === "date" ? Date.parse(String(value)) : Number(value);
    // One and the same value has to keep all bounds. In a list, two values cannot share them out.
    return values.map(toNumber).some((value) =>
      Object.entries(Object(wanted)).every(([bound, limit]) => {
        if (bound === "gt") return value > toNumber(limit);
        if (bound === "gte") return value >= toNumber(limit);
        if (bound === "lte") return value <= toNumber(limit);
        throw new Refusal(400, "parsing_exception", `[range] query does not support [${bound}]`);
      }),
    );
  }

  #matchesAll(document: Stored, bool: unknown): boolean {
    const matches = (clause: unknown) => this.#matches(document, clause);
    const clauses = (name: string): unknown[] => get(bool, name, []);
    // Two should clauses alone need one hit; beside a must clause they need none.
    const should = clauses("should");
    // Beside other conditions these only raise the score, unless the question says how many have to hold.
    const needed = get(
      bool,
      "minimum_should_match",
      should.length > 0 && clauses("must").length === 0 ? 1 : 0,
    );
    return (
      clauses("must").every(matches) &&
      !clauses("must_not").some(matches) &&
      should.filter(matches).length >= needed
    );
  }

  search(body: unknown) {
    const found = this.find(get(body, "query"));
    // With 12,000 hits and no tracking the answer is 10,000 with "gte".
    const isExact = get(body, "track_total_hits") === true || found.length <= TOTAL_WITHOUT_TRACKING;
    return {
      hits: {
        total: isExact
          ? { value: found.length, relation: "eq" }
          : { value: TOTAL_WITHOUT_TRACKING, relation: "gte" },
        hits: found.slice(0, get(body, "size", 10)).map(({ _id, source }) => ({ _id, _source: source })),
      },
      aggregations: this.#aggregate(found, get(body, "aggs", {})),
    };
  }

  /**
   * Each aggregation is split into its kind and the inner ones, which are worked out per bucket.
   * Cumulative sums are left out here because they need the buckets before them; #days adds them.
   */
  #aggregate(documents: readonly Stored[], aggs: object): Fields {
    return Object.fromEntries(
      Object.entries(aggs)
        .filter(([, wanted]) => !("cumulative_sum" in wanted))
        .map(([name, { aggs: inner = {}, ...kind }]) => [name, this.#one(documents, kind, inner)]),
    );
  }

  #one(documents: readonly Stored[], wanted: unknown, inner: object): unknown {
    const [name, options] = entryOf(wanted);
    const field = String(get(options, "field"));
    // Each value counts once per document, even if a list repeats it.
    const valuesOf = ({ source }: Stored) => uniq(this.#groupable(source, field));
    if (name === "cardinality") return { value: uniq(documents.flatMap(valuesOf)).length };
    if (name === "top_hits") {
      // The direction is read as a plain string, as in { createdAt: "desc" }; anything else sorts
      // upwards.
      const [by, direction] = entryOf(get(options, "sort[0]"));
      const sorted = sortBy(documents, ({ source }) => this.#groupable(source, by)[0]);
      const first = direction === "desc" ? sorted.toReversed() : sorted;
      return {
        hits: { hits: first.slice(0, get(options, "size", 3)).map(({ source }) => ({ _source: source })) },
      };
    }
    if (name === "terms") {
      // A document with the labels a and b lands in both buckets, so the counts may add up to more
      // than the documents.
      const keys = uniq(documents.flatMap(valuesOf));
      const buckets = keys.map((key) =>
        this.#bucket(
          key,
          documents.filter((one) => valuesOf(one).includes(key)),
          inner,
        ),
      );
      // Largest buckets first, and equal ones by key.
      return {
        buckets: sortBy(buckets, [({ doc_count }) => -doc_count, "key"]).slice(0, get(options, "size", 10)),
      };
    }
    if (
      name !== "date_histogram" ||
      this.kinds.get(field) === "text" ||
      get(options, "fixed_interval") !== "1d"
    )
      throw new Refusal(400, "parsing_exception", `[${name}] of [${field}]`);
    return this.#days(documents, field, String(get(options, "time_zone", "UTC")), inner);
  }

  #bucket(key: unknown, documents: readonly Stored[], inner: object) {
    return { key, doc_count: documents.length, ...this.#aggregate(documents, inner) };
  }

  /** Counts the days by the clocks there: a day begins at midnight, however long it is. */
  #days(documents: readonly Stored[], field: string, timeZone: string, inner: object) {
    const dayOf = ({ source }: Stored): number => {
      const time = Date.parse(String(source[field]));
      // The number of the local day since 1970: 23:30 UTC with a clock one hour ahead belongs to
      // the next day.
      return Math.floor((time + offsetAt(time, timeZone)) / DAY);
    };
    const groups = groupBy(
      documents.filter(({ source }) => valuesIn(source, field).length > 0),
      dayOf,
    );
    const days = Object.keys(groups).map(Number);
    const buckets: Fields[] = [];
    let sum = 0;
    // Days without documents get a bucket too. With no days at all, the minimum is Infinity and
    // the loop never begins.
    for (let day = Math.min(...days); day <= Math.max(...days); day++) {
      const bucket = this.#bucket(day * DAY, groups[day] ?? [], inner);
      sum += bucket.doc_count;
      // The offset is needed at local midnight, whose real time itself depends on an offset. So
      // the first one gives an approximate time, and the second is read there.
      const offset = offsetAt(day * DAY - offsetAt(day * DAY, timeZone), timeZone);
      // The size of the offset as hours and minutes: 3,600,000 gives 01:00. The sign is added
      // next.
      const clock = new Date(Math.abs(offset)).toISOString().slice(11, 16);
      const zone = offset === 0 ? "Z" : `${offset > 0 ? "+" : "-"}${clock}`;
      const sums = Object.entries(inner).filter(([, wanted]) => "cumulative_sum" in wanted);
      // The key is the real time of local midnight. Day 1 at +01:00 gives 86,400,000 - 3,600,000 =
      // 82,800,000, written as 1970-01-02T00:00:00.000+01:00. These entries come after the
      // bucket's, so they replace its key.
      buckets.push({
        ...bucket,
        key: day * DAY - offset,
        key_as_string: new Date(day * DAY).toISOString().replace("Z", zone),
        ...Object.fromEntries(sums.map(([name]) => [name, { value: sum }])),
      });
    }
    return { buckets };
  }
}

/**
 * One JSON value per line. Empty lines, such as the one after a final line break, are dropped
 * because they cannot be parsed.
 */
const linesOf = (body: string): unknown[] =>
  body
    .split("\n")
    .filter(Boolean)
    .map((line): unknown => JSON.parse(line));

const answered = (work: () => Fields): Fields => {
  try {
    return work();
  } catch (error) {
    if (error instanceof Refusal) return error.body;
    throw error;
  }
};

export class TestEngine {
  readonly indexes = new Map<string, Index>();
  /** How many requests have come. */
  requests = 0;
  /** While it is away, it answers to nobody. */
  isAway = false;

  readonly #server = createServer((request, response) => {
    this.requests++;
    // Breaking the connection gives the client a network error, not an answer with a status.
    if (this.isAway) {
      request.destroy();
      return;
    }
    void this.#answer(request).then(({ status = 200, ...answer }) => {
      const type = "application/vnd.elasticsearch+json;compatible-with=9";
      // The official Elasticsearch client checks the product header and rejects a server that
      // lacks it.
      response.writeHead(Number(status), { "content-type": type, "x-elastic-product": "Elasticsearch" });
      response.end(JSON.stringify(answer));
    });
  });

  async start(): Promise<string> {
    // Port 0 lets the system choose a free one, which is known only after listening has begun.
    await once(this.#server.listen(0, "127.0.0.1"), "listening");
    return `http://127.0.0.1:${this.#port()}`;
  }

  #port(): number {
    const address: AddressInfo | string | null = this.#server.address();
    return typeof address === "object" && address ? address.port : 0;
  }

  async stop(): Promise<void> {
    // Connections that a client keeps open would otherwise delay the close event.
    this.#server.closeAllConnections();
    await once(this.#server.close(), "close");
  }

  #index(name: string): Index {
    const index = this.indexes.get(name);
    if (!index) throw new Refusal(404, "index_not_found_exception", `no such index [${name}]`);
    return index;
  }

  async #answer(request: IncomingMessage): Promise<Fields> {
    const { method, url = "" } = request;
    const [name = "", action = "", id = ""] = new URL(url, "http://engine").pathname.split("/").slice(1);
    const body = await text(request);
    const isAboutAll = name.startsWith("_");
    // PUT /fair-users becomes "PUT", POST /fair-users/_search becomes "POST _search", and POST
    // /_bulk becomes "POST _bulk".
    const what = `${method} ${isAboutAll ? name : action}`.trimEnd();
    return answered(() => this.#carryOut(what, { name, id, lines: body ? linesOf(body) : [] }));
  }

  #carryOut(
    what: string,
    { name, id, lines }: Readonly<{ name: string; id: string; lines: unknown[] }>,
  ): Fields {
    const [body] = lines;
    switch (what) {
      case "PUT":
        if (this.indexes.has(name)) throw new Refusal(400, "resource_already_exists_exception");
        this.indexes.set(name, new Index());
        return { acknowledged: true };
      case "DELETE":
        // Called for its refusal: deleting an unknown index has to answer 404.
        this.#index(name);
        this.indexes.delete(name);
        return { acknowledged: true };
      case "GET _doc": {
        const source = this.#index(name).documents.get(id);
        if (!source) throw new Refusal(404, "not_found");
        return { _id: id, _source: source };
      }
      case "DELETE _doc":
        if (!this.#index(name).documents.delete(id)) throw new Refusal(404, "not_found");
        return { result: "deleted" };
      case "POST _update": {
        const index = this.#index(name);
        // The given fields are laid over the stored ones and checked again as a whole. An unknown
        // id starts from nothing.
        index.store(id, { ...index.documents.get(id), ...Object(get(body, "doc")) });
        return { result: "updated" };
      }
      case "POST _delete_by_query": {
        const index = this.#index(name);
        const found = index.find(get(body, "query"));
        for (const { _id } of found) index.documents.delete(_id);
        return { deleted: found.length };
      }
      case "POST _search":
        return this.#index(name).search(body);
      case "POST _msearch":
        // Lines come in pairs of header and search. Each pair is answered by itself, so a refused
        // search leaves the others their results, in the order asked.
        return {
          responses: chunk(lines, 2).map(([header, search]) =>
            answered(() => this.#index(String(get(header, "index"))).search(search)),
          ),
        };
      case "POST _bulk": {
        const items = chunk(lines, 2).map(([given, source]) => {
          const { _index, _id } = Object(get(given, "index"));
          // A refused document gets its error and status in its own item, while the request as a
          // whole succeeds.
          const outcome = answered(() => {
            // An index that nobody has created comes with its first document.
            const index = this.indexes.get(_index) ?? new Index();
            this.indexes.set(_index, index);
            index.store(_id, Object(source));
            return { status: 201 };
          });
          return { index: { _index, _id, ...outcome } };
        });
        return { errors: items.some(({ index }) => "error" in index), items };
      }
      default:
        throw new Refusal(400, "no_handler", what);
    }
  }
}
