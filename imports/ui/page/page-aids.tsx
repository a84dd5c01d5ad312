/*
 * Tells people about the state of the connection, and keeps the keyboard focus useful when the
 * page changes. ConnectionBar turns tracked values and the offline context into one sentence or
 * none. SkipLink moves the focus into the content on a click or a new path, then leaves an
 * observer running until the focus has settled.
 */
import "imports/ui/page/page-aids.css";
import { defaultConnection } from "korvessa-platform/client/default";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { hasUnsavedChanges } from "korvessa-utilities/lib/ddp/unsaved-changes";
import { useContext, useEffect, useRef } from "korvessa-vendor/react";
import type { MouseEvent } from "korvessa-vendor/react";

function textWithoutConnection(isOnline: boolean, isUnsaved: boolean): string {
  // Unsaved changes come first, whatever isOnline says, because closing the page matters most
  // then.
  if (isUnsaved) return "Your change is not saved yet. Keep this page open until the connection is back.";
  if (isOnline) return "The connection is lost. Trying again …";
  return "What you do now is kept, and sent when the connection is back.";
}

/** Says what becomes of that which somebody does without a connection. */
export function ConnectionBar() {
  const isOnline = useContext(OfflineContext);
  const isConnected = useTracker(() => defaultConnection().status().connected, []);
  const isServerAway = useTracker(() => defaultConnection().waitsForData(), []);
  const isUnsaved = useTracker(() => hasUnsavedChanges(), []);
  // The paragraph stays in the document even when empty, since screen readers announce changes
  // inside a status region that is already there.
  return (
    <p role="status" className="connection-bar">
      {!isConnected && textWithoutConnection(isOnline, isUnsaved)}
      {isConnected && isServerAway && "The server cannot reach its data at the moment. Trying again …"}
    </p>
  );
}

/**
 * Gives null while no such element is drawn, hence the optional calls below.
 */
const findContent = (): HTMLElement | null => document.querySelector(".group-wrap");

/** What has the focus now may go with its page, as soon as the next one is there. */
function focusWhenLost(): () => void {
  const followed = document.activeElement;
  const changes = new MutationObserver(() => {
    const focused = document.activeElement;
    const isLost = !focused || focused === document.body;
    // As long as the followed element keeps the focus, the old page may still be standing, so
    // watching goes on.
    if (focused === followed && !isLost) return;
    if (isLost) findContent()?.focus({ preventScroll: true });
    // Watching ends once the focus is on some element, be it the content or one chosen by the
    // person. If the content was not there to take it, the focus is still on the body and the next
    // change tries again.
    if (!isLost || document.activeElement !== document.body) changes.disconnect();
  });
  changes.observe(document.body, { childList: true, subtree: true });
  // SkipLink returns this as its effect's cleanup, so a further path change or unmounting ends the
  // watch.
  return () => changes.disconnect();
}

/** Whoever reads by keyboard or ear can pass over the menu, and goes on in the new page after following a link. */
export function SkipLink({ pathname }: Readonly<{ pathname: string }>) {
  // Starting with the current path keeps the first drawing from moving the focus.
  const shownPathRef = useRef(pathname);
  useEffect(() => {
    if (shownPathRef.current === pathname) return undefined;
    shownPathRef.current = pathname;
    const content = findContent();
    // Focus already inside the content is left where it is.
    if (!content?.contains(document.activeElement)) content?.focus({ preventScroll: true });
    return focusWhenLost();
  }, [pathname]);
  const skip = (event: MouseEvent): void => {
    // Keeps the fragment out of the address; the focus is moved by hand instead.
    event.preventDefault();
    findContent()?.focus();
  };
  return (
    <a className="skip-link" href="#main-content-div" onClick={skip}>
      Skip to the content
    </a>
  );
}
