/*
 * Shows the event's people in pages of cards, with a search box above them. The table named
 * "people" holds the search and the position, the composed helpers supply the matching profiles
 * and their count, and PeopleView draws them. What is typed lives in local state first and reaches
 * the table after a pause; the table's searchBy then comes back as the term in force. The pager
 * works the same way: it only reports a new position through onSkip and waits for new props.
 */
import { Nothing, Waiting } from "imports/ui/first-screens/message";
import { PersonCard } from "imports/ui/first-screens/person-card";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import reduxTable from "korvessa-ui/composers/redux-table/redux-table";
import type { TableEntry } from "korvessa-ui/composers/redux-table/actions";
import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { bySearchData as countsBySearch } from "korvessa-ui/containers/helpers/counts";
import { profilesBySearch } from "korvessa-ui/containers/helpers/profiles/by-search-data";
import type { StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { SEARCH_ALL_FIELD } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { textOf } from "korvessa-utilities/common/operation";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { useEffect, useId, useRef, useState } from "korvessa-vendor/react";

/**
 * This is the table's limit as well as the step of the pager and the length of the shown range, so
 * all of them must change together.
 */
const PAGE = 24;
/** Nobody wants an answer to each letter. */
const TYPING_PAUSE = 250;

const mapState = ({ auth }: StoreState) => ({
  communityId: auth.get("communityId"),
  isLoggedIn: Boolean(auth.get("loggedIn")),
});

/**
 * Built once, outside any render: a component type made anew during a render would be mounted
 * afresh and lose its typed text.
 */
const withPeople = compose(
  withReduxConnect(mapState),
  reduxTable({ name: "people", defaults: { limit: PAGE, sortBy: [{ field: "lastName", order: 1 }] } }),
  profilesBySearch({ setIsLoading: false, onlyOpenPage: true })(),
  countsBySearch({ collection: COLLECTIONS_NAMES.PEOPLE_PROFILES }),
);

type Props = Readonly<{
  profiles?: RecordIn<"people-profiles">[];
  isLoading?: boolean;
  isLoggedIn: boolean;
  /**
   * Counts whatever matches the search over all pages, while profiles holds just the open one.
   */
  filterCount: number;
}> &
  Pick<TableEntry, "skip" | "searchBy"> &
  Pick<TableHandlers, "onSearch" | "onSkip">;

/** The people of the event, page by page, and those among them whom somebody looks for. */
function PeopleView(props: Props) {
  const { profiles = [], isLoading, isLoggedIn, filterCount, skip = 0, searchBy, onSearch, onSkip } = props;
  // The term the table searches by now; it lags behind the text in the box while somebody types.
  const wanted = textOf(searchBy?.[0], "value") ?? "";
  // Starts from the table's term, so a search that is already in force appears in the box when the
  // screen opens.
  const [text, setText] = useState(wanted);
  const id = useId();
  const top = useRef<HTMLHeadingElement>(null);

  // Each change of the text clears the timer of the one before: "a", "an", "ann" typed quickly
  // give a single search for "ann". The effect also runs once the table has taken over the term,
  // finds both equal and stops.
  useEffect(() => {
    // Compares without outer spaces, so a space typed after a word starts no new search.
    if (text.trim() === wanted) return undefined;
    const value = text.trim();
    // An emptied box sends an empty list, which lifts the filter instead of searching for nothing.
    // "Show everybody" relies on this: it only clears the text.
    const search = () => onSearch(value ? [{ field: SEARCH_ALL_FIELD, value }] : []);
    const timer = setTimeout(search, TYPING_PAUSE);
    return () => clearTimeout(timer);
  }, [text, wanted, onSearch]);

  // Makes a click handler for one position. The focus goes to the heading because the pressed
  // button may become disabled on the new page; the heading can take it through its tabIndex of
  // -1, which keeps it out of the tab order.
  const goTo = (position: number) => () => {
    onSkip(position);
    top.current?.focus();
    top.current?.scrollIntoView({ block: "nearest" });
  };
  // With skip 48 and 53 matches this is min(72, 53) = 53: the line reads "49–53 of 53" and Next is
  // disabled. On a full first page it is 24.
  const last = Math.min(skip + PAGE, filterCount);
  return (
    <>
      <h1 tabIndex={-1} ref={top}>
        People
      </h1>
      <div className="field" role="search">
        <label htmlFor={id}>Look for a name, a job or a company</label>
        <input id={id} type="search" value={text} onChange={({ target }) => setText(target.value)} />
      </div>
      <p role="status" className="count">
        {profiles.length > 0 && filterCount > 0 && `${skip + 1}–${last} of ${filterCount}`}
      </p>
      {profiles.length > 0 && (
        <ul className="cards">
          {profiles.map((profile) => (
            <PersonCard key={profile._id} profile={profile} />
          ))}
        </ul>
      )}
      {profiles.length === 0 && isLoading && <Waiting />}
      {profiles.length === 0 && !isLoading && (
        <Nothing>
          <p>{wanted ? `Nobody here is found by “${wanted}”.` : "There is nobody to be seen yet."}</p>
          {!isLoggedIn && (
            <>
              <p>Some events show their people to members only.</p>
              <AppLink to={getUrl("LOGIN")} className="button main">
                Sign in
              </AppLink>
            </>
          )}
          {wanted && (
            <button type="button" onClick={() => setText("")}>
              Show everybody
            </button>
          )}
        </Nothing>
      )}
      {filterCount > PAGE && (
        <nav className="pager" aria-label="Pages">
          <button type="button" disabled={skip === 0} onClick={goTo(Math.max(0, skip - PAGE))}>
            Back
          </button>
          <button type="button" disabled={last >= filterCount} onClick={goTo(skip + PAGE)}>
            Next
          </button>
        </nav>
      )}
    </>
  );
}

const People = withPeople(PeopleView);

export default function PeoplePage() {
  return <People />;
}
