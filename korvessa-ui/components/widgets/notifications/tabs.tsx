/*
 * Switches between personal notifications and event updates, each tab with its count. One feed
 * hook serves both tabs: the active key decides what it fetches, and its skip and documents go
 * down to the list. The list is keyed by the tab, so a switch mounts it anew and the marks for new
 * entries start over.
 */
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { Loading } from "korvessa-ui/components/shared/loading";
import { useNotifications } from "korvessa-ui/components/widgets/notifications/hooks";
import { Notifications } from "korvessa-ui/components/widgets/notifications/notifications";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { Suspense, useState } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";

const Tabs = lazyPart(() => import("korvessa-ui/components/shared/kit/tabs"));

/**
 * These keys name the tabs and also reach the list, which puts the active one in its data-cy
 * attribute.
 */
const NOTIFICATIONS = "notifications";
const EVENT_UPDATES = "event-updates";

type Props = Readonly<{
  styleName: StyleName;
  overflowScroll?: boolean | undefined;
  isVisible?: boolean | undefined;
}>;

/** What other people do that concerns the reader, and apart from it what the organisers announce. */
export function NotificationsTabs({ styleName, overflowScroll, isVisible }: Props) {
  const [activeTab, setActiveTab] = useState(NOTIFICATIONS);
  const isEventUpdate = activeTab === EVENT_UPDATES;
  const feed = useNotifications({ isEventUpdate });
  const { setSkip, hasMore, isFetchLoading, dataFetched, notificationsCounts, eventUpdatesCounts } = feed;
  // Waits for the counts, as the tab labels contain them. The hooks above have to run before this
  // return.
  if (feed.isCountLoading) return <Loading />;

  // Fills the count tag of a message with the number in brackets, so 3 is shown as (3).
  const counted = (count: number) => ({ count: () => <span key="count">({count})</span> });
  const items = [
    {
      key: NOTIFICATIONS,
      label: (
        <FormattedMessage
          id="notifications.count"
          defaultMessage="Notifications <count></count>"
          values={counted(notificationsCounts)}
        />
      ),
    },
    {
      key: EVENT_UPDATES,
      label: (
        <FormattedMessage
          id="event.updates"
          defaultMessage="Event Updates <count></count>"
          values={counted(eventUpdatesCounts)}
        />
      ),
    },
  ];
  return (
    <>
      <Suspense fallback={<div className="tabs-place" />}>
        <Tabs
          animated={false}
          activeKey={activeTab}
          items={items}
          onChange={(key) => {
            // Both are set together: the skip reached by scrolling one tab would otherwise still
            // hold for the other.
            setActiveTab(key);
            setSkip(0);
          }}
        />
      </Suspense>
      {isFetchLoading ? (
        <Loading />
      ) : (
        <Notifications
          key={activeTab}
          {...{ styleName, overflowScroll, isVisible, setSkip, hasMore, activeTab, isEventUpdate }}
          notifications={dataFetched}
        />
      )}
    </>
  );
}
