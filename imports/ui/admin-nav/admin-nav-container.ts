/*
 * Supplies AdminNav with the record of the page whose id it is given, beside what the community
 * and person composers add. The id is the one prop that the page lookup names to be watched.
 */
import { AdminNav } from "imports/ui/admin-nav/admin-nav";
import type { ShownPage } from "imports/ui/page/document-head";
import { getCollection } from "korvessa-platform/collection/registry";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { compose } from "korvessa-ui/util/compose/composer";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Without an id no lookup is made and the page is undefined; AdminNav then draws no edit links.
 */
type Needed = Readonly<{ pageId: string | undefined }>;

/** Brings the administrators' bar the page that it is about. */
const AdminNavContainer = compose(
  communityAware({ callerName: "AdminNavContainer" }),
  currentPersonAware(),
  composeWhileDrawn(
    ({ pageId }: Needed, onData: OnData<{ page?: ShownPage }>) =>
      onData(null, { page: pageId ? getCollection(COLLECTIONS_NAMES.PAGES).findOne(pageId) : undefined }),
    { propsToWatch: ["pageId"] },
    { composerName: "adminNavTrackerMapper" },
  ),
)(AdminNav);

/**
 * with-admin-nav.tsx loads this through React's lazy, which takes the component from the default
 * export.
 */
export default AdminNavContainer;
