/*
 * Wraps a calendar event in a link to its meeting and, except on mobile devices, in a popover with
 * the meeting's card. Events without a meeting are drawn as they come. The popover is loaded on
 * demand, with the plain event in its place until then.
 */
import { MeetingCardItem } from "korvessa-ui/components/meetings/card/card";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { CalendarEvent } from "korvessa-ui/components/shared/calendar/helpers";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { withDeviceData } from "korvessa-ui/composers/with-device-data/with-device-data";
import { getMeetingUrl } from "korvessa-ui/containers/helpers/meetings/urls";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { getCommunityUrl } from "korvessa-utilities/common/url/admin-url";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { Suspense } from "korvessa-vendor/react";
import type { MouseEvent, ReactNode } from "korvessa-vendor/react";

const Popover = lazyPart(() => import("korvessa-ui/components/shared/kit/popover"));

type Props = Readonly<{
  event: CalendarEvent;
  /** The event as it is drawn in the calendar. */
  children?: ReactNode;
  openInNewTab?: boolean | undefined;
  isMobile: boolean;
  /** All others are for the meeting's card. */
  [name: string]: unknown;
}>;

/**
 * React passes events up its own tree, so a click in the card could otherwise reach the link
 * around the popover.
 */
const stop = (event: MouseEvent): void => event.stopPropagation();

/** Leads from an event of the calendar to its meeting, and shows the meeting's card before. */
export const CalendarPopOver = withDeviceData({ name: "CalendarPopOver" })(function CalendarPopOver({
  event,
  children,
  openInNewTab = false,
  isMobile,
  ...forCard
}: Props) {
  // Called before the early returns, to keep the order of hooks the same in each render.
  const community = useCommunity();
  const { meeting, context, _id } = event;
  if (!meeting) return children;
  // Undefined until the community is known; the address below then goes without a host.
  const host = community && (isAdmin ? getCommunityUrl(community) : community.appHost());
  // Only a new tab gets the host in front of the meeting's path; in the same tab the path alone is
  // enough.
  const link = {
    As: openInNewTab ? "a" : "div",
    to: `${openInNewTab ? (host ?? "") : ""}${getMeetingUrl(meeting)}`,
    openInNewTab,
  } as const;
  // The popover opens on hover, so mobile devices get just the link.
  if (isMobile) return <AppLink {...link}>{children}</AppLink>;
  // Later properties win: the event's `context` over those passed in, and the ones written out
  // here over both.
  const card = (
    <ul className="calendar-popover">
      <MeetingCardItem
        {...forCard}
        {...context}
        item={meeting}
        id={_id}
        showDay
        shouldGoToDetailByButton
        onClick={stop}
      />
    </ul>
  );
  return (
    <AppLink {...link} data-id={meeting._id}>
      <Suspense fallback={children}>
        <Popover content={card} trigger="hover" placement="top">
          {children}
        </Popover>
      </Suspense>
    </AppLink>
  );
});
