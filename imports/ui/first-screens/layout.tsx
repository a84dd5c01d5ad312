/*
 * Frames a screen with the header, the menu, the content and the connection bar. The login state
 * and the path come from the store: the first decides on the member links and the account link,
 * the second marks the current menu entry and moves the focus when it changes. The colours are set
 * as CSS variables on the outer element, where everything inside inherits them.
 */
import "imports/ui/first-screens/first-screens.css";
import { ConnectionBar } from "imports/ui/first-screens/connection-bar";
import { useEventColours } from "imports/ui/first-screens/event-colours";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import type { StoreState } from "korvessa-ui/store-state";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import { useEffect, useRef } from "korvessa-vendor/react";
import type { MouseEvent, PropsWithChildren } from "korvessa-vendor/react";

type LinkTo = Readonly<{ to: SystemPageType; text: string }>;

const MENU: readonly LinkTo[] = [
  { to: "MEETINGS", text: "Agenda" },
  { to: "ATTENDEES", text: "People" },
];

const OF_MEMBERS: readonly LinkTo[] = [{ to: "MY_AGENDA", text: "My agenda" }];

/**
 * While the router has no location yet, the path counts as "/".
 */
const mapState = ({ auth, routing }: StoreState) => ({
  isLoggedIn: Boolean(auth.get("loggedIn")),
  pathname: routing.locationBeforeTransitions?.pathname ?? "/",
});

type Props = PropsWithChildren<ReturnType<typeof mapState>>;

/** The frame of every screen: the event's name and colours, the menu, and whether there is a connection. */
function LayoutView({ isLoggedIn, pathname, children }: Props) {
  const community = useCommunity();
  const colours = useEventColours();
  const contentRef = useRef<HTMLElement>(null);
  // Begins with the first path, so the effect finds no change after the first render and leaves
  // the focus alone. It is a ref because changing it needs no new render.
  const shownPathRef = useRef(pathname);

  // Whoever follows a link by keyboard or ear goes on in the new page, not in the menu.
  useEffect(() => {
    // The main element can take the focus only because of its tabIndex of -1, which also keeps it
    // out of the Tab order.
    if (shownPathRef.current !== pathname) contentRef.current?.focus({ preventScroll: true });
    shownPathRef.current = pathname;
  }, [pathname]);

  // The default is prevented so that #content does not get into the address; the focus is moved by
  // hand instead.
  const skipMenu = (event: MouseEvent): void => {
    event.preventDefault();
    contentRef.current?.focus();
  };
  const link = ({ to, text }: LinkTo) => {
    const path = getUrl(to);
    // The added slash keeps similar paths apart: for a path /agenda, /agenda/12 counts as here,
    // but /agenda-old does not.
    const isHere = pathname === path || pathname.startsWith(`${path}/`);
    return (
      <li key={to}>
        <AppLink to={path} className={isHere ? "here" : undefined}>
          {text}
          {isHere && <span className="unseen"> (you are here)</span>}
        </AppLink>
      </li>
    );
  };

  return (
    <div className="event" style={colours}>
      <a className="skip" href="#content" onClick={skipMenu}>
        Skip to the content
      </a>
      <header>
        <AppLink to="/" className="event-name">
          {community?.name}
        </AppLink>
        <nav aria-label="Event">
          <ul>{[...MENU, ...(isLoggedIn ? OF_MEMBERS : [])].map(link)}</ul>
        </nav>
        <AppLink to={getUrl(isLoggedIn ? "LOGOUT" : "LOGIN")} className="account">
          {isLoggedIn ? "Sign out" : "Sign in"}
        </AppLink>
      </header>
      <main id="content" tabIndex={-1} ref={contentRef}>
        {children}
      </main>
      <ConnectionBar />
    </div>
  );
}

const ConnectedLayout = withReduxConnect(mapState)(LayoutView);

/**
 * Callers pass only children; the login state and the path are filled in by the connected view.
 */
export default function Layout({ children }: PropsWithChildren) {
  return <ConnectedLayout>{children}</ConnectedLayout>;
}
