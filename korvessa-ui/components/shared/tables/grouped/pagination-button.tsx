/*
 * Draws one button for both ways through the pages, with class and text chosen by direction, and
 * loadMore called on a press.
 */
import { DIRECTION_TYPES } from "korvessa-ui/composers/paginable/constants";
import { keepsDrawing } from "korvessa-ui/components/shared/tables/grouped/keeps-drawing";
import type { LoaderGiven } from "korvessa-ui/composers/paginable/elements";
import type { Ref } from "korvessa-vendor/react";

/**
 * An empty label counts as none and gives "Previous" or "Next".
 */
type Props = LoaderGiven & Readonly<{ label?: string | undefined; innerRef?: Ref<never> | undefined }>;

/** Leads to the page before or after. */
export const PaginationButton = keepsDrawing(function PaginationButton({
  direction,
  loadMore,
  label,
  paginableRef,
  innerRef,
}: Props) {
  // Each direction other than TOP is taken as forward.
  const isBack = direction === DIRECTION_TYPES.TOP;
  return (
    <button
      ref={paginableRef(innerRef)}
      type="button"
      className={`paginate-button ${isBack ? "previous" : "next"}`}
      onClick={loadMore}
    >
      {label || (isBack ? "Previous" : "Next")}
    </button>
  );
});
