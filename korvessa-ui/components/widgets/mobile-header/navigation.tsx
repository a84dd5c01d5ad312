/*
 * Draws the menu that the mobile header opens, and nothing while it is closed. The open state
 * belongs to the parent: clicks on the backdrop or a link, and the focus trap's closing, all go
 * through the parent's toggle. The flat list of links is turned into top entries and groups of one
 * level on each render. Below them come the way to the other events, where there is one, and for
 * visitors a way to sign in.
 */
import type NavLink from "korvessa-collections/models/nav-link";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { NavAnchor } from "korvessa-ui/components/shared/nav-anchor";
import { findCurrentLink, iconOf } from "korvessa-ui/components/shared/nav-link";
import { SignInLink } from "korvessa-ui/components/signin/sign-in-link";
import { SingleSignOnStrategyDecider } from "korvessa-ui/components/signin/sso-strategy-signin";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { Community } from "korvessa-ui/contexts/community";
import { FocusReturn } from "korvessa-ui/hooks/use-focus-return";
import { goToCommunity } from "korvessa-utilities/common/native";
import { trapFocus } from "korvessa-utilities/common/accessibility";
import { useEffect, useRef } from "korvessa-vendor/react";
import type { MouseEvent } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";

/** Opens and closes the menu. With its event, a click on a link to a page leads nowhere by itself. */
export type ToggleNavigation = (
  link?: Pick<NavLink, "route">,
) => (event?: Pick<MouseEvent, "preventDefault">) => void;

type Props = Readonly<{
  styleName: StyleName;
  profile?: CurrentProfile | undefined;
  community: Community;
  isOpen: boolean;
  isLoggedIn: boolean;
  isPreview?: boolean | undefined;
  navLinks: readonly NavLink[];
  /**
   * Decides which link is marked as the current one.
   */
  pathname: string;
  /** Where the phone app lists its events. */
  listOfEvents?: Community | undefined;
  setActiveNavWidgetConfigId?: ((widgetConfigId: string) => void) | undefined;
  widgetConfigId: string;
  buildToggleNavigationHandler: ToggleNavigation;
}>;

/** The site's menu on phones: it slides over the page. Links that belong together stand below their name. */
export function Navigation(props: Props) {
  const { styleName, community, isOpen, isLoggedIn, isPreview, navLinks, pathname } = props;
  const { widgetConfigId, setActiveNavWidgetConfigId, buildToggleNavigationHandler, listOfEvents } = props;
  // Empty while the menu is closed, as the nav element exists only when it is open.
  const menuRef = useRef<HTMLElement>(null);
  // Moves the focus into the menu once it has been drawn, so that the keyboard continues there. It
  // has to stand above the early return, because hooks must run in the same order whether the menu
  // is open or not. The nav can take the focus thanks to its tabIndex of -1.
  useEffect(() => {
    if (isOpen) menuRef.current?.focus();
  }, [isOpen]);
  // This is the toggle, not a one-way close. It closes because it is used only by elements that
  // exist while the menu is open.
  const close = (): void => buildToggleNavigationHandler()();

  if (!isOpen) return null;
  // Compared by identity further down, so at most the entry for this very object is marked as
  // active.
  const current = findCurrentLink(navLinks, pathname);
  const ids = new Set(navLinks.map(({ _id }) => _id));
  // A link whose parent is not in the list moves to the top instead of vanishing. With A, B below
  // A, and C below an absent X, the top holds A and C; B is drawn inside A's group, provided that
  // A is marked as a parent.
  const top = navLinks.filter(({ parentId }) => !parentId || !ids.has(parentId));
  // Reports the widget first, then toggles. The toggle gets no event, so it does not stop the
  // anchor's own navigation here.
  const follow = (link: NavLink) => (): void => {
    setActiveNavWidgetConfigId?.(widgetConfigId);
    buildToggleNavigationHandler(link)();
  };
  // Serves top links and those inside a group alike. The key is the link's id, so entries keep
  // their identity when the list is reordered.
  const entry = (link: NavLink) => (
    <li key={link._id}>
      <NavAnchor
        {...styleName("navigationLink", link === current && "m-active")}
        link={link}
        isPreview={isPreview}
        aria-current={link === current ? "page" : undefined}
        onClick={follow(link)}
      >
        {iconOf(link) && <Icon name={iconOf(link)} />}
        <span>{link.name}</span>
      </NavAnchor>
    </li>
  );
  // FocusReturn is mounted and unmounted together with the menu. Links marked as parents become
  // plain headings that cannot be followed. A visitor gets either the single sign-on choice or the
  // ordinary sign-in link, never both, and the latter closes the menu when clicked.
  return (
    <>
      <FocusReturn />
      <div {...styleName("navigationBackdrop")} onClick={close} />
      <nav
        ref={menuRef}
        {...styleName("navigation")}
        aria-label="Menu"
        tabIndex={-1}
        onKeyDown={(event) => trapFocus({ event, containerRef: menuRef, onClose: close })}
      >
        <ul {...styleName("navigationList")}>
          {top.map((link) =>
            link.isParent ? (
              <li key={link._id}>
                <h2 {...styleName("navigationHeading")}>{link.name}</h2>
                <ul {...styleName("navigationList")}>
                  {navLinks.filter(({ parentId }) => parentId === link._id).map(entry)}
                </ul>
              </li>
            ) : (
              entry(link)
            ),
          )}
          {listOfEvents && (
            <li>
              <AppLink {...styleName("navigationLink")} onClick={() => goToCommunity(listOfEvents)}>
                <Icon name="far fa-calendar-alt" />
                <span>All events</span>
              </AppLink>
            </li>
          )}
        </ul>
        {!isLoggedIn &&
          (community.isSingleSignOnEnabled() ? (
            <SingleSignOnStrategyDecider community={community} styles={styleName("button", "m-block")} />
          ) : (
            <SignInLink {...styleName("button", "m-block")} onClick={close}>
              <Icon name="far fa-sign-in" />{" "}
              <span>
                <FormattedMessage id="sign.in" defaultMessage="Sign in" />
              </span>
            </SignInLink>
          ))}
      </nav>
    </>
  );
}
