import {
  cordovaOpenHandler,
  isInternal,
  openExternalLink,
  openLinkOnClick,
} from "korvessa-ui/components/shared/app-link-helpers";
import type { CordovaTarget, OpenOptions } from "korvessa-ui/components/shared/app-link-helpers";
import type { AppDispatch } from "korvessa-ui/store-state";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import type { CSSProperties, ElementType, MouseEvent, PropsWithChildren } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

type Target = Readonly<{
  to: string;
  openInNewTab?: boolean | undefined;
  cordovaTarget?: CordovaTarget | undefined;
  community?: OpenOptions["community"];
}>;

/** What a click on a link does beside what the browser does by itself; nothing for an ordinary one. */
export function addOnClickHandlers({
  to,
  openInNewTab,
  dispatch,
  beforeNavigate,
  ...options
}: Target & Readonly<{ dispatch: AppDispatch; beforeNavigate?: ((to: string) => () => void) | undefined }>):
  | ((event: MouseEvent) => void)
  | undefined {
  if (isInternal(to) && !openInNewTab)
    return (event) => {
      // With a key or another button the user wants a tab or a window of its own.
      if (event.defaultPrevented || event.button !== 0) return;
      if (event.metaKey || event.ctrlKey || event.shiftKey || event.altKey) return;
      event.preventDefault();
      beforeNavigate?.(to)();
      openLinkOnClick({ dispatch, to });
    };
  if (isCordova())
    return cordovaOpenHandler({ to, dispatch, preventDefault: true, ...options }, beforeNavigate);
  return undefined;
}

type Props = PropsWithChildren<
  Target &
    Readonly<{
      /** Rendered in the place of an anchor. */
      As?: ElementType;
      /** Cancelling the event keeps the link from leading anywhere. */
      onClick?: (event: MouseEvent) => void;
      /** False shows a link that leads nowhere, as in a preview. */
      enableLink?: boolean;
      /** Says why the link leads nowhere. */
      tooltip?: string;
      disabled?: boolean;
      className?: string;
      style?: CSSProperties;
      title?: string;
      tabIndex?: number;
      rel?: string;
      download?: string;
      "data-cy"?: string;
      "data-id"?: string;
    }>
>;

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
}: Props) {
  const dispatch: AppDispatch = useDispatch();
  const leads = enableLink && !disabled;
  const click = (event: MouseEvent): void => {
    if (!leads) return event.preventDefault();
    onClick?.(event);
    if (event.defaultPrevented) return;
    const handle = addOnClickHandlers({ to, openInNewTab, cordovaTarget, community, dispatch });
    if (handle) handle(event);
    else if (As !== "a") openExternalLink(to, openInNewTab);
  };
  const anchor = As === "a" && {
    ...(leads && { href: to }),
    ...(openInNewTab && { target: "_blank" }),
    rel: rel ?? (openInNewTab ? "noopener" : undefined),
  };
  return (
    <As {...rest} {...anchor} title={title} aria-disabled={leads ? undefined : true} onClick={click}>
      {children}
    </As>
  );
}

export default AppLink;
