import type { ButtonLoaderProps } from "korvessa-ui/components/shared/tables/grouped/button-loader";
import { keepsDrawing } from "korvessa-ui/components/shared/tables/grouped/keeps-drawing";
import { LoadingContent } from "korvessa-ui/components/shared/tables/grouped/loading-content";
import { clsx } from "korvessa-vendor/clsx";

/** The same at the end of a group's rows. */
export const RowButtonLoader = keepsDrawing(
  ({ id, direction, loading = false, loadMore, label, paginableRef, innerRef }: ButtonLoaderProps) => (
    <div className="loading-wrapper">
      <button
        ref={paginableRef(innerRef)}
        type="button"
        id={id}
        className={clsx("loading-button bottom", direction)}
        aria-label="Load more results"
        onClick={loadMore}
      >
        <LoadingContent isLoading={loading} label={label} />
      </button>
    </div>
  ),
);
