/*
 * Draws the page for an address that leads nowhere, telling two cases apart: no connection and no
 * page route loaded yet, where the network is named as the reason, and the rest, where the page
 * counts as not found.
 */
import { PageTitle } from "imports/ui/page/page-title";
import { getCollection } from "korvessa-platform/collection/registry";
import { GeneralFullPage } from "korvessa-ui/components/shared/errors/general-full-page";
import { PageNotFound } from "korvessa-ui/components/shared/errors/page-not-found";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { useContext } from "korvessa-vendor/react";

/**
 * One route is enough to show that pages have arrived.
 */
const hasPages = (): boolean => getCollection(COLLECTIONS_NAMES.PAGE_ROUTES).findOne({}) !== undefined;

/** Stands where an address leads nowhere. Without a connection the page may only not have arrived. */
export function Missing() {
  const name = useCommunity()?.name ?? "";
  // The context is true while there is a connection, despite its name.
  const isOffline = !useContext(OfflineContext);
  const isAnythingLoaded = useTracker(hasPages, []);
  // Once routes are there, a lost connection is only passed on to PageNotFound.
  if (isOffline && !isAnythingLoaded)
    return (
      <>
        <PageTitle>{name}</PageTitle>
        <GeneralFullPage
          title="The connection to the event is blocked or lost"
          message="Some networks do not let it through. Please try another one, such as your phone's own."
        />
      </>
    );
  return (
    <>
      <PageTitle>{`${name}: Page not found`}</PageTitle>
      <PageNotFound isOffline={isOffline} />
    </>
  );
}
