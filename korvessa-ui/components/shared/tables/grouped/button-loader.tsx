/*
 * Draws a button that calls loadMore, inside a wrapper that carries the paginable reference. The
 * button's content changes with loading, but its aria-label stays the same. Through keepsDrawing,
 * a new paginableRef alone does not draw it again.
 */
import { LoadingContent } from "korvessa-ui/components/shared/tables/grouped/loading-content";
import { keepsDrawing } from "korvessa-ui/components/shared/tables/grouped/keeps-drawing";
import type { LoaderGiven } from "korvessa-ui/composers/paginable/elements";
import { clsx } from "korvessa-vendor/clsx";
import type { ReactNode, Ref } from "korvessa-vendor/react";

/**
 * The label is shown only while nothing is loading, and a missing one leaves the default text to
 * LoadingContent.
 */
export type ButtonLoaderProps = Omit<LoaderGiven, "name"> &
  Readonly<{ label?: ReactNode; innerRef?: Ref<never> | undefined }>;

/** Brings the next page when it comes into view, or when somebody presses it. */
export const ButtonLoader = keepsDrawing(
  ({ id, direction, loading = false, loadMore, label, paginableRef, innerRef }: ButtonLoaderProps) => (
    <div className="loading-wrapper" ref={paginableRef(innerRef)}>
      <button
        type="button"
        id={id}
        className={clsx("loading-button", direction)}
        aria-label="Load more results"
        onClick={loadMore}
      >
        <LoadingContent isLoading={loading} label={label} />
      </button>
    </div>
  ),
);
