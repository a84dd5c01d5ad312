/*
 * Shows 5000 made-up rows in a paginable list and plays the server for it. When the list asks for
 * a page, the wish goes out as an "open" event on the window, with the wanted skip as its detail.
 * Container takes it up, waits 80 milliseconds and adds that page to the loaded ones, from which
 * the rows are put together anew. The address picks the variant by "window", "bare" or "finite".
 * The place is kept in the session storage, so a reload begins with the skip found there.
 */
import { PAGINABLE_MODE } from "korvessa-ui/composers/paginable/constants";
import type { PaginableRef } from "korvessa-ui/composers/paginable/element-refs";
import type { LoaderGiven } from "korvessa-ui/composers/paginable/elements";
import type { Manager, ScrollRecord } from "korvessa-ui/composers/paginable/manager";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import type { PropsWithChildren } from "korvessa-vendor/react";
import { useEffect, useState } from "korvessa-vendor/react";
import { createRoot } from "korvessa-vendor/react-dom/client";

/** A list of thousands whose pages arrive as from a server: some time after they were asked for. */
const TOTAL = 5000;
const LIMIT = 50;
const PARAMETERS = new URLSearchParams(window.location.search);

type Row = Readonly<{ _id: string; height: number }>;

/**
 * Heights run from 30 to 79 and differ between neighbours: row 0 is 30 high, row 1 is 67 and row 2
 * is 54. A place can therefore not be had by multiplying a count of rows.
 */
const rows: readonly Row[] = Array.from({ length: TOTAL }, (_, place) => ({
  _id: `row-${place}`,
  height: 30 + ((place * 37) % 50),
}));

type ListProps = PropsWithChildren<Readonly<{ paginableRef: PaginableRef }>>;

/** The list scrolls by itself, or the page with it. */
const List = ({ children, paginableRef }: ListProps) =>
  PARAMETERS.has("window") ? (
    <div ref={() => paginableRef(window)}>{children}</div>
  ) : (
    <div
      id="list"
      ref={paginableRef}
      style={{ height: 600, overflowY: "auto", overflowAnchor: PARAMETERS.has("bare") ? "none" : "auto" }}
    >
      {children}
    </div>
  );

const Loader = ({ paginableRef, loadMore, id }: LoaderGiven) => (
  <button
    type="button"
    id={id}
    ref={paginableRef}
    onClick={loadMore}
    style={{ display: "block", height: 40 }}
  >
    More
  </button>
);

/** Asks for the next page before the reader has come to the end. */
const Mark = ({ paginableRef }: LoaderGiven) => <div ref={paginableRef} style={{ height: 1 }} />;

const Card = ({ item, paginableRef }: Readonly<{ item: Row; paginableRef: PaginableRef }>) => (
  <div className="row" id={item._id} ref={paginableRef} style={{ height: item.height }}>
    {item._id}
  </div>
);

type ViewProps = Readonly<{ rows: readonly Row[]; isLoading: boolean; PaginableManager: Manager }>;

const View = ({
  rows: shown,
  isLoading,
  PaginableManager: { List: Frame, LoaderTop, LoaderBottom, Item },
}: ViewProps) => (
  <Frame component={List}>
    <LoaderTop key="loader-top" component={Loader} loading={isLoading} />
    {shown.map((row) => (
      <Item key={row._id} component={Card} name={row._id} item={row} loaderComponent={Mark} />
    ))}
    <LoaderBottom key="loader-bottom" component={Loader} loading={isLoading} />
  </Frame>
);

const KEY = "place";
/**
 * Null when nothing is stored, for then the text "null" is parsed.
 */
const readPlace = (): Partial<ScrollRecord> | null => JSON.parse(sessionStorage.getItem(KEY) ?? "null");

/** Opens a page of the list. */
const openPage = (skip: number) => dispatchEvent(new CustomEvent("open", { detail: skip }));

const Rows = paginable({
  itemsPropName: "rows",
  totalPropName: "filterCount",
  mode: PARAMETERS.has("finite") ? PAGINABLE_MODE.FINITE : PAGINABLE_MODE.INFINITE,
  // Rows is made outside of Container and cannot reach its setSkip, hence the event.
  onLoadMore: (_props, { skip }) => openPage(skip),
  serializeScroll: (place) => sessionStorage.setItem(KEY, JSON.stringify(place)),
  deserializeScroll: readPlace,
})(View);

function Container() {
  const [skip, setSkip] = useState(() => readPlace()?.skip ?? 0);
  const [loaded, setLoaded] = useState<readonly number[]>([]);
  // Coming back to a page that has arrived before costs no second wait.
  const isLoading = !loaded.includes(skip);
  useEffect(() => {
    const open = (event: Event) => event instanceof CustomEvent && setSkip(Number(event.detail));
    addEventListener("open", open);
    return () => removeEventListener("open", open);
  }, []);
  useEffect(() => {
    if (!isLoading) return undefined;
    // Sorted as numbers, since the default order compares texts and would put 100 before 50.
    const timer = setTimeout(() => setLoaded((before) => [...before, skip].toSorted((a, b) => a - b)), 80);
    // Another skip within the 80 milliseconds drops the page that was under way.
    return () => clearTimeout(timer);
  }, [skip, isLoading]);
  // Starts need not be multiples of 50: 0 and 30 both bring the rows 30 to 49. The set keeps one
  // of each, as the slices share their row objects, so no key occurs twice.
  const found = [...new Set(loaded.flatMap((start) => rows.slice(start, start + LIMIT)))];
  return (
    <Rows rows={found} filterCount={TOTAL} skip={skip} limit={LIMIT} isLoading={isLoading} filterId="all" />
  );
}

const page = document.body.appendChild(document.createElement("div"));
createRoot(page).render(<Container />);
