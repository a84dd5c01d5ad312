import { fetched, type FetchResult } from "korvessa-importer/server/adapters/common/data-fetcher";

/** The service only takes registrants: its feed has a single record, without columns. */
export const getOn24People = async (): Promise<FetchResult> => fetched([{}]);
