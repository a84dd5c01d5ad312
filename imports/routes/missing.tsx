import { PageNotFound } from "korvessa-ui/components/shared/errors/page-not-found";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { useContext } from "korvessa-vendor/react";

/** Stands where an address leads nowhere. Without a connection the page may only not have arrived. */
export const Missing = () => <PageNotFound isOffline={!useContext(OfflineContext)} />;
