import { PreviewContext } from "korvessa-ui/contexts/preview";
import { adds } from "korvessa-ui/util/compose/composer";
import { useContext } from "korvessa-vendor/react";

type Given = Readonly<{ isPreview?: boolean | null | undefined }>;

/** Adds whether the view is drawn in the page editor's preview; whoever is told that they are not, is not. */
export const withIsWithinPreview = adds("withIsWithinPreview", ({ isPreview = true }: Given) => {
  const isWithin = useContext(PreviewContext);
  return { isPreview: isWithin && Boolean(isPreview) };
});
