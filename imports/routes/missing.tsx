import { PageTitle } from "imports/ui/page/page-title";
import { PageNotFound } from "korvessa-ui/components/shared/errors/page-not-found";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useContext } from "korvessa-vendor/react";

/** Stands where an address leads nowhere. Without a connection the page may only not have arrived. */
export const Missing = () => (
  <>
    <PageTitle>{`${useCommunity()?.name ?? ""}: Page not found`}</PageTitle>
    <PageNotFound isOffline={!useContext(OfflineContext)} />
  </>
);
