import { openExternalLink } from "korvessa-ui/components/shared/app-link-helpers";
import { textOf } from "korvessa-utilities/common/operation";
import { CORDOVA_BROWSER_TARGETS, isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { call } from "korvessa-utilities/lib/ddp/call";

type Asked = Readonly<{
  personId?: string | null | undefined;
  /** The person's own agenda instead of the whole one. */
  myAgenda: boolean;
}>;

/** The event's own address is not reached from everywhere where its pages are, as on a phone that tries it out. */
const atThisAddress = (url: string): string => location.origin + new URL(url).pathname;

/** Opens the agenda as a file for the calendars of other programs. */
export function exportCalendar({ personId, myAgenda }: Asked): void {
  call("meetings/meetings#ics", { ...(personId && { personId }), myAgenda }, (error, result) => {
    const url = error === undefined ? textOf(result, "url") : undefined;
    if (!url) return;
    if (isCordova()) {
      openExternalLink(url);
      return;
    }
    const file = atThisAddress(url);
    // Browsers may refuse a window that opens so long after the click. A file leaves the page where it is.
    if (!window.open(file, CORDOVA_BROWSER_TARGETS.EXTERNAL)) openExternalLink(file);
  });
}
