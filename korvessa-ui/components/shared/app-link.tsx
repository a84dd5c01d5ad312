import {
  cordovaOpenHandler,
  isForRouter,
  isUnsafe,
  openExternalLink,
  openLinkOnClick,
} from "korvessa-ui/components/shared/app-link-helpers";
import type { CordovaTarget, OpenOptions } from "korvessa-ui/components/shared/app-link-helpers";
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import type { AppDispatch } from "korvessa-ui/store-state";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import type { ElementType, HTMLAttributes, MouseEvent } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

type Target = Readonly<{
  openInNewTab?: boolean | undefined;
  cordovaTarget?: CordovaTarget | undefined;
  community?: OpenOptions["community"];
}>;

type Handled = Target &
  Readonly<{
    to: string;
    dispatch: AppDispatch;
    /** Called before the page is left. */
    beforeNavigate?: (() => void) | undefined;
  }>;

/** What a click on a link does beside what the browser does by itself; nothing for an ordinary one. */
export function addOnClickHandlers({
  to,
  openInNewTab,
  dispatch,
  beforeNavigate,
  cordovaTarget,
  community,
}: Handled): ((event: MouseEvent) => void) | undefined {
  if (isUnsafe(to)) return (event) => event.preventDefault();
  // A phone has no tabs, and its own browser does not know the application's pages.
  if (isForRouter(to) && (!openInNewTab || isCordova()))
    return (event) => {
      // With a key or another button the user wants a tab or a window of its own.
      if (event.defaultPrevented || event.button !== 0) return;
      if (event.metaKey || event.ctrlKey || event.shiftKey || event.altKey) return;
      event.preventDefault();
      beforeNavigate?.();
      openLinkOnClick({ dispatch, to });
    };
  if (!isCordova()) return undefined;
  const options = { to, dispatch, cordovaTarget, community, preventDefault: true };
  return cordovaOpenHandler(options, beforeNavigate && (() => beforeNavigate));
}

export type AppLinkProps = Target &
  Omit<HTMLAttributes<HTMLElement>, "onClick"> &
  Readonly<{
    /** A link without an address is a button. */
    to?: string | undefined;
    /** Rendered in the place of an anchor. */
    As?: ElementType;
    /** Cancelling the event keeps the link from leading anywhere. */
    onClick?: ((event: MouseEvent) => void) | undefined;
    /** False shows a link that leads nowhere, as in a preview. */
    enableLink?: boolean | undefined;
    /** Says why the link leads nowhere. */
    tooltip?: string | undefined;
    disabled?: boolean | undefined;
    rel?: string | undefined;
    /** The file's name, for an address that is saved and not opened. */
    download?: string | undefined;
    "data-cy"?: string | undefined;
    "data-id"?: string | undefined;
    "data-m"?: string | undefined;
  }>;

/** A link as it is followed everywhere: within the application without loading the page, and from phones. */
export function AppLink({
  to,
  openInNewTab,
  cordovaTarget,
  community,
  As = "a",
  onClick,
  enableLink = true,
  disabled = false,
  tooltip,
  title = tooltip,
  rel,
  children,
  ...rest
}: AppLinkProps) {
  const dispatch: AppDispatch = useDispatch();
  const leads = enableLink && !disabled && !isUnsafe(to);
  const click = (event: MouseEvent): void => {
    if (!leads) return event.preventDefault();
    onClick?.(event);
    if (event.defaultPrevented || !to || (rest.download !== undefined && !isCordova())) return;
    const handle = addOnClickHandlers({ to, openInNewTab, cordovaTarget, community, dispatch });
    if (handle) handle(event);
    else if (As !== "a") openExternalLink(to, openInNewTab);
  };
  const anchor = {
    ...(openInNewTab && { target: "_blank" }),
    href: to,
    rel: rel ?? (openInNewTab ? "noopener" : undefined),
  };
  // Without an address the browser takes an anchor for a piece of text.
  const role = to ? { role: "link", tabIndex: tooltip ? 0 : undefined } : BUTTON_ROLE;
  return (
    <As
      {...(As === "a" && (leads && to ? anchor : role))}
      {...(As === "button" && { type: "button" })}
      aria-disabled={leads ? undefined : true}
      {...rest}
      title={title}
      onClick={click}
    >
      {children}
    </As>
  );
}
