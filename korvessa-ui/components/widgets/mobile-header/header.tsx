/*
 * Draws the top row of a mobile page: menu or back button, offline button, search, notifications
 * and the title. It keeps no state, and its props decide which buttons appear. The same flags feed
 * titlePadding, so a button added or taken away here must be counted there too.
 */
import { addGlobalSearchMarkup } from "korvessa-ui/components/shared/search-filter-sort/helpers";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { NotificationBadge } from "korvessa-ui/components/shared/notification-badge";
import { SystemCheckNotifier } from "korvessa-ui/components/system-check/system-check-notifier";
import { HeaderIcon } from "korvessa-ui/components/widgets/mobile-header/header-icon";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { CONFIGS } from "korvessa-utilities/constants/system-pages";
import type { MouseEvent } from "korvessa-vendor/react";

export type HeaderProps = Readonly<{
  title: string;
  isOpen: boolean;
  profile?: CurrentProfile | undefined;
  styleName: StyleName;
  /** Asks for a connection. */
  reconnect: () => void;
  isLoggedIn: boolean;
  showNavigation: boolean;
  showGlobalSearch: boolean;
  showOfflineIndicator: boolean;
  onIconClick: (event: MouseEvent) => void;
}>;

/**
 * React turns bare numbers in a style into pixels, so these widths have to agree with the
 * stylesheet's.
 */
const ICON = 50;
const INDICATOR = 65;

/** With this the title stands in the middle of the screen, however many buttons are at its sides. */
function titlePadding({ isLoggedIn, showGlobalSearch, showOfflineIndicator }: HeaderProps) {
  // The menu or back button is there in every case, so this side never falls below 50.
  const before = ICON + (showOfflineIndicator ? INDICATOR : 0);
  const after = (isLoggedIn ? ICON : 0) + (showGlobalSearch ? ICON : 0);
  // The narrower side is padded by the difference. Online, logged in and with search, before is 50
  // and after is 100, so the left gets 50. Offline, logged in and without search, it is 115
  // against 50, so the right gets 65.
  return { paddingLeft: Math.max(after - before, 0), paddingRight: Math.max(before - after, 0) };
}

function openSearch(): void {
  addGlobalSearchMarkup();
  // The timeout puts the focus off until the handling of this click is over. If there is no such
  // input by then, nothing happens.
  setTimeout(() => document.getElementById("global-search-input")?.focus());
}

/** The top row of a page on a phone. */
export function Header(props: HeaderProps) {
  const { title, isOpen, profile, styleName, reconnect, isLoggedIn, showNavigation, onIconClick } = props;
  // Without a profile or a count this is 0, which keeps the label to plain "Notifications". The
  // label speaks the full number, while the badge is given an overflowCount of 99.
  const count = memberProfile(profile)?.unreadNotificationsCount || 0;
  return (
    <header {...styleName("header")}>
      <SystemCheckNotifier />
      <HeaderIcon {...{ showNavigation, isOpen, styleName }} onClick={onIconClick} />
      {props.showOfflineIndicator && (
        <button
          type="button"
          {...styleName("offlineIndicator")}
          aria-label="You are offline. Reconnect"
          onClick={reconnect}
        >
          <Icon name="far fa-sync" />
        </button>
      )}
      {props.showGlobalSearch && (
        <button type="button" {...styleName("search")} aria-label="Toggle search" onClick={openSearch}>
          <Icon name="far fa-search" />
        </button>
      )}
      {isLoggedIn && (
        <AppLink
          {...styleName("notifications")}
          to={CONFIGS.NOTIFICATIONS.route}
          aria-label={count > 0 ? `Notifications, ${count} unread` : "Notifications"}
        >
          <NotificationBadge count={count} overflowCount={99} size="small">
            <Icon name="far fa-bell" />
          </NotificationBadge>
        </AppLink>
      )}
      <h1 {...styleName("title")} style={titlePadding(props)}>
        {title}
      </h1>
    </header>
  );
}
