import { addOnClickHandlers } from "korvessa-ui/components/shared/app-link";
import type { AppLinkProps } from "korvessa-ui/components/shared/app-link";
import { keepReadable } from "korvessa-ui/components/shared/keep-readable";
import { writeAddresses } from "korvessa-ui/components/shared/editors/text-editor/addresses";
import { removeImagesParagraphs } from "korvessa-ui/components/shared/editors/text-editor/utils";
import { withBeforeNavigate } from "korvessa-ui/containers/widgets/shared/with-before-navigate";
import { push } from "korvessa-ui/router/actions";
import type { AppDispatch } from "korvessa-ui/store-state";
import { getHtmlWithEmbedVideos } from "korvessa-utilities/common/embed-videos";
import type { FrameOptions } from "korvessa-utilities/common/embed-videos";
import { sanitizeHtmlFromText } from "korvessa-utilities/common/strip-html";
import { clsx } from "korvessa-vendor/clsx";
import { useImperativeHandle, useLayoutEffect, useMemo, useRef } from "korvessa-vendor/react";
import type { ElementType, HTMLAttributes, MouseEvent, Ref } from "korvessa-vendor/react";

type Content = Readonly<{
  html: string | null | undefined;
  shouldCleanImages?: boolean | undefined;
  /** Shows players in the place of links to videos. */
  shouldEmbedVideos?: boolean | undefined;
  embedVideoConfig?: FrameOptions | undefined;
  /** For the organisers' own pages and letters, which are laid out as they please. */
  keepsLayout?: boolean | undefined;
  /** Makes links of addresses that stand there as mere text. */
  linksAddresses?: boolean | undefined;
}>;

/** A step that would leave nothing is left out. Nothing but the sanitiser's own answer, or the players', is shown. */
function prepare({
  html,
  shouldCleanImages,
  shouldEmbedVideos,
  embedVideoConfig,
  keepsLayout,
  linksAddresses,
}: Content): string {
  const transformText = linksAddresses ? writeAddresses : undefined;
  const withoutImages =
    shouldCleanImages && html && sanitizeHtmlFromText(removeImagesParagraphs(html), { transformText });
  const clean = withoutImages || sanitizeHtmlFromText(html, { keepsLayout, transformText });
  return (shouldEmbedVideos && clean && getHtmlWithEmbedVideos(clean, embedVideoConfig)) || clean;
}

/** Where a link leads that is written as one within the site. */
function internalAddressOf(anchor: HTMLAnchorElement): string | undefined {
  const written = anchor.getAttribute("href") ?? "";
  const isWithin =
    anchor.host === window.location.host && !written.includes(anchor.protocol) && !anchor.target;
  return isWithin ? anchor.pathname + anchor.search + anchor.hash : undefined;
}

type Props = Content &
  Pick<AppLinkProps, "cordovaTarget" | "community" | "data-cy" | "data-m"> &
  Omit<HTMLAttributes<HTMLElement>, "children" | "dangerouslySetInnerHTML"> &
  Readonly<{
    as?: ElementType;
    rootRef?: Ref<HTMLElement | null> | undefined;
    /** Leaves the links to the browser. */
    disableClickHandlers?: boolean | undefined;
    dispatch: AppDispatch;
    beforeNavigate: () => void;
  }>;

/** Stored rich text. It cannot run anything, it keeps to its place, and its links lead where the application's own do. */
export const RenderHtml = withBeforeNavigate(function RenderHtml({
  html,
  as: As = "div",
  rootRef,
  disableClickHandlers = false,
  shouldCleanImages,
  shouldEmbedVideos,
  embedVideoConfig,
  keepsLayout = false,
  linksAddresses = false,
  className,
  dispatch,
  beforeNavigate,
  cordovaTarget,
  community,
  onClick,
  ...rest
}: Props) {
  const shown = useMemo(
    () =>
      prepare({ html, shouldCleanImages, shouldEmbedVideos, embedVideoConfig, keepsLayout, linksAddresses }),
    [html, shouldCleanImages, shouldEmbedVideos, embedVideoConfig, keepsLayout, linksAddresses],
  );
  const root = useRef<HTMLElement>(null);
  useImperativeHandle<HTMLElement | null, HTMLElement | null>(rootRef, () => root.current);
  useLayoutEffect(() => {
    if (root.current && !keepsLayout) keepReadable(root.current);
  }, [shown, keepsLayout]);
  const follow = (event: MouseEvent<HTMLElement>): void => {
    onClick?.(event);
    if (disableClickHandlers || event.defaultPrevented || !(event.target instanceof Element)) return;
    const anchor = event.target.closest("a[href]");
    if (!(anchor instanceof HTMLAnchorElement) || !event.currentTarget.contains(anchor)) return;
    const address = internalAddressOf(anchor);
    if (address) {
      event.preventDefault();
      dispatch(push(address));
      return;
    }
    const openInNewTab = anchor.target === "_blank";
    const link = { to: anchor.href, openInNewTab, dispatch, beforeNavigate, cordovaTarget, community };
    addOnClickHandlers(link)?.(event);
  };
  const forComponents = typeof As === "string" ? {} : { cordovaTarget, community };
  return (
    <As
      {...rest}
      {...forComponents}
      className={keepsLayout ? className : clsx("stored-text", className)}
      ref={root}
      onClick={follow}
      dangerouslySetInnerHTML={{ __html: shown }}
    />
  );
});
