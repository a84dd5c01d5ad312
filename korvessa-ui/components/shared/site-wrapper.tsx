/*
 * Wraps the page's children in one element with the "body" style and runs the viewport height hook
 * for the page; the type of page is taken from that hook's own parameter, so the two stay in step.
 */
import { useHeightFixStylesFromViewport } from "korvessa-ui/components/widgets/helpers";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { PropsWithChildren } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Parameters<typeof useHeightFixStylesFromViewport>[0] & Readonly<{ styleName: StyleName }>
>;

/** What stands around everything on a site's page. */
export const SiteWrapper = styleNames()(function SiteWrapper({ styleName, children, page }: Props) {
  useHeightFixStylesFromViewport({ page });
  return <div {...styleName("body")}>{children}</div>;
});

export default SiteWrapper;
