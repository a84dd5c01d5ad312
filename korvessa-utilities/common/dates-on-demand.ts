import { isServer } from "korvessa-platform/environment";
import type moment from "korvessa-vendor/moment-timezone";

type DateLibrary = typeof moment;

let library: DateLibrary | undefined;

/** Called by `common/dates`, with which the library comes. */
export function provideDates(dates: DateLibrary): void {
  library = dates;
}

// On the server the library is there from the start.
if (isServer) provideDates((await import("korvessa-vendor/moment-timezone")).default);

/**
 * The date library, for modules that every page loads and that seldom need it: with its time zones it weighs 33 KB.
 * All others import `common/dates`. While the code is on the way, the promise of its arrival is thrown, as
 * `getCollection` does: containers and the `Suspense` around a page wait for it and ask again.
 */
export function datesOnDemand(): DateLibrary {
  if (!library) throw import("korvessa-utilities/common/dates");
  return library;
}
