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

const textsOf = ({ profile, emails, username }: User): readonly unknown[] => [
  profile?.name,
  emails?.[0]?.address,
  username,
];

/** Brings those who look after the whole platform. */
export const bySupervisorData = () =>
  composeWithTracker(({ searchBy, sortBy }: Needed, onData: OnData<Readonly<{ users: User[] }>>) => {
    const terms = { ...(searchBy && { searchBy: [...searchBy] }), ...(sortBy && { sortBy: [...sortBy] }) };
    if (subscribe("users/users#bySupervisor", terms).isLoading()) return;
    const users = getCollection(COLLECTIONS_NAMES.USERS).findBy("search", terms).fetch();
    const text = findSearchAllValue(searchBy);
    onData(null, {
      users: text
        ? users.filter((user) => textsOf(user).some((held) => String(held ?? "").includes(String(text))))
        : users,
    });
  });

export default bySupervisorData;
