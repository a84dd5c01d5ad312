import { PreviewContext } from "korvessa-ui/contexts/preview";
import type { StoreState } from "korvessa-ui/store-state";
import { useContext } from "korvessa-vendor/react";
import { shallowEqual, useSelector } from "korvessa-vendor/react-redux";

/** What the page editor shows. The attendee app has no editor: there is never a preview there. */
export function usePreview() {
  const isWithinPreview = useContext(PreviewContext);
  return useSelector(
    ({ preview }: StoreState) => ({
      isPreview: Boolean(preview?.mode) && isWithinPreview,
      show: preview?.show,
      forced: preview?.forced,
      siteId: preview?.siteId,
      pageId: preview?.pageId,
      resourceId: preview?.resourceId,
    }),
    shallowEqual,
  );
}
