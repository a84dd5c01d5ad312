/*
 * Subscribes to supervisors with the given search and sort terms, then runs the same terms against
 * the browser's collection. If `findSearchAllValue` yields a string, the result is narrowed once
 * more by `holds`, which keeps a user when the name, the first email address or the username
 * contains it. The view gets no list until the subscription has loaded.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { findSearchAllValue } from "korvessa-utilities/lib/query-builder/search-filter";

type Needed = Readonly<{ searchBy?: readonly SearchTerm[]; sortBy?: readonly Sort[] }>;
type User = RecordIn<"users">;

/** The text is looked for as it was typed. */
const holds = (text: string, { profile, emails, username }: User): boolean =>
  [profile?.name, emails?.[0]?.address, username].some(
    (held) => typeof held === "string" && held.includes(text),
  );

/** Brings those who look after the whole platform. */
export const bySupervisorData = () =>
  composeWithTracker(({ searchBy, sortBy }: Needed, onData: OnData<Readonly<{ users: User[] }>>) => {
    // Absent terms are left out rather than sent as undefined, and the read-only arrays are
    // copied.
    const terms = { ...(searchBy && { searchBy: [...searchBy] }), ...(sortBy && { sortBy: [...sortBy] }) };
    if (subscribe("users/users#bySupervisor", terms).isLoading()) return;
    const users = getCollection(COLLECTIONS_NAMES.USERS).findBy("search", terms).fetch();
    const text = findSearchAllValue(searchBy);
    // Case counts: "ann" keeps "joanna" but not "Ann".
    onData(null, { users: typeof text === "string" ? users.filter((user) => holds(text, user)) : users });
  });
