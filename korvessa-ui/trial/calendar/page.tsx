/*
 * Draws the shared calendar on a page of its own, with made-up meetings of a community in Tokyo,
 * so that its handling of time zones can be looked at in a browser elsewhere. The module runs from
 * top to bottom: it picks a theme from the address, fills the collections, sets the scope in the
 * store and renders last. That order matters because `Agenda` reads the meetings while it renders.
 * The same community id links the records, the store's scope and the scope context.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections";
import { getCollection } from "korvessa-platform/collection/registry";
import "korvessa-styles/base/index.css";
import { wrapper } from "korvessa-styles/styles/global/styles";
import modalOverlayMenu from "korvessa-styles/styles/shared/modal-overlay-menu";
import { rbcCalendarStyles } from "korvessa-styles/styles/shared/rbc-calendar";
import { styleContextFor } from "korvessa-styles/styles/testing";
import { ActivePublicMeetingsDaysWeek } from "korvessa-ui/components/shared/calendar/agenda/active-days-view";
import { CalendarPopOver } from "korvessa-ui/components/shared/calendar/agenda/pop-over";
import { Calendar } from "korvessa-ui/components/shared/calendar/calendar";
import type { CalendarEvent } from "korvessa-ui/components/shared/calendar/helpers";
import { CalendarToolbar } from "korvessa-ui/components/shared/calendar/toolbar";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { withJssStyles } from "korvessa-ui/composers/with-jss-styles";
import { getCssStyles } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import { CommunityContextProvider } from "korvessa-ui/contexts/community";
import { ScopeProviderContext } from "korvessa-ui/contexts/scope";
import { CustomIntlProvider } from "korvessa-ui/i18n/custom-intl-provider";
import { compose } from "korvessa-ui/util/compose/composer";
import type { CalendarViewType } from "korvessa-utilities/constants/agenda";
import { THEMES } from "korvessa-utilities/constants/themes";
import "korvessa-vendor/fontawesome-free/index.css";
import "korvessa-vendor/fonts/index.css";
import { Suspense, useState } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { Provider } from "korvessa-vendor/react-redux";

/** The calendar of an event in another time zone than that of the browser: `?theme=BLUE_ROCK`. */
const communityId = "eventInTokyo23456";
const asked = new URLSearchParams(location.search).get("theme");
/**
 * A missing or unknown theme name falls back to "GREENCON".
 */
const theme = Object.values(THEMES).find((name) => name === asked) ?? "GREENCON";
/**
 * The width is read once, at load; resizing the window later does not change these styles.
 */
const context = styleContextFor(undefined, { theme, isMobile: innerWidth < 600 });
getCssStyles({ jssStyles: wrapper(context), stylesId: "page", stylesVersion: 1 });

openCache();
getCollection("communities").table.insert({
  _id: communityId,
  name: "Trial",
  timeZone: "Asia/Tokyo",
  timeFormat: "HH:mm",
});

/** Day and hour in Tokyo, and how long it takes. */
const MEETINGS = [
  [2, 9, 60, "Opening"],
  [2, 11, 60, "Ten squares without cars"],
  [2, 11, 90, "Parks that may flood"],
  [4, 13, 45, "Heat from the sewer"],
  [4, 17, 120, "Walk along the quay"],
] as const;
// Tokyo is nine hours ahead of UTC all year and months count from 0, so [2, 9, ...] becomes 2
// March 2027, 00:00 UTC, which is 09:00 in Tokyo. The two meetings at 11 overlap on purpose of the
// data: they end at 12:00 and 12:30.
MEETINGS.forEach(([day, hour, duration, name], index) =>
  getCollection("meetings").table.insert({
    _id: `tokyoMeeting${index + 2}2345`,
    communityId,
    name,
    startsAt: new Date(Date.UTC(2027, 2, day, hour - 9)),
    duration,
    hasStartDate: true,
    hasStartTime: true,
  }),
);
/**
 * Wall-clock times without a zone, matching the days used in MEETINGS. The fixed "0" before the
 * day holds for days 1 to 9; 12 would give "012".
 */
const days = [2, 4].map((day) => ({ startsAt: `2027-03-0${day}T00:00` }));
store.dispatch({ type: "AUTH_SET_SCOPE", payload: { communityId } });

/**
 * Kept outside `Agenda` so that the component types stay the same between renders; a function
 * created anew on each render would make React mount the wrapped events again.
 */
const components = {
  toolbar: CalendarToolbar,
  eventWrapper: ({ event, children }: PropsWithChildren<Readonly<{ event: CalendarEvent }>>) => (
    <CalendarPopOver event={event}>{children}</CalendarPopOver>
  ),
};
/**
 * The keys are the values that `view` can take here, so "active-days" must match the starting view
 * chosen in `Agenda`.
 */
const views = { month: true, week: true, day: true, "active-days": ActivePublicMeetingsDaysWeek };

/**
 * The key `container` under `styles` is the name that `styleName("container")` asks for below;
 * rename both together.
 */
const Agenda = compose(
  withAppRouter({ store }),
  withJssStyles({
    name: "Agenda",
    styles: {
      container: {
        ...modalOverlayMenu(context),
        height: 700,
        padding: 16,
        "& .rbc-calendar": rbcCalendarStyles(context),
      },
    },
  }),
  styleNames(),
)(function Agenda({ styleName }: Readonly<{ styleName: StyleName }>) {
  // These dates are in the browser's own zone and serve as wall-clock values. The calendar opens
  // on 2 March, the first day with meetings, and the meetings run from 9:00 to 19:00 in Tokyo,
  // inside the bounds of 8 and 20 given below.
  const [date, setDate] = useState(new Date(2027, 2, 2));
  // Narrow windows start with a single day, by the same limit of 600 pixels as the styles. This is
  // just the initial value; `onView` changes it afterwards.
  const [view, setView] = useState<CalendarViewType>(innerWidth < 600 ? "day" : "active-days");
  return (
    <main {...styleName("container")}>
      <Calendar
        entities={getCollection("meetings").find({ communityId }).fetch()}
        publicMeetingsDays={days}
        minTime={new Date(2027, 2, 2, 8)}
        maxTime={new Date(2027, 2, 2, 20)}
        {...{ components, views, date, view }}
        onNavigate={(next) => setDate(next)}
        onView={setView}
      />
    </main>
  );
});

// The `Suspense` has no fallback, so the page stays blank while something inside it is still
// loading.
createRoot(document.body.appendChild(document.createElement("div"))).render(
  <Provider store={store}>
    <Suspense>
      <ScopeProviderContext value={{ communityId }}>
        <CustomIntlProvider>
          <CommunityContextProvider>
            <Agenda />
          </CommunityContextProvider>
        </CustomIntlProvider>
      </ScopeProviderContext>
    </Suspense>
  </Provider>,
);
