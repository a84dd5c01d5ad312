/*
 * Fills the page with a loading image and an optional message, announced as a status to screen
 * readers.
 */
import { LoadingImage, logLoading } from "korvessa-ui/components/shared/loading";
import type { LoadingProps } from "korvessa-ui/components/shared/loading";

export type CentralizedLoadingProps = LoadingProps &
  Readonly<{ message?: string | undefined; transparent?: boolean | undefined }>;

/** Stands in the place of the whole page. */
export function CentralizedLoading({
  message,
  transparent,
  logMessage,
  displayLoading = true,
}: CentralizedLoadingProps) {
  // Comes before the early return, so logLoading also hears of the times when nothing is
  // displayed.
  logLoading("CentralizedLoading", { logMessage, displayLoading });
  if (!displayLoading) return null;
  return (
    <div
      className="app-loading"
      style={transparent ? { background: "transparent" } : undefined}
      role="status"
    >
      <div className="app-loading__wrap">
        <LoadingImage />
        {message && <p>{message}</p>}
      </div>
    </div>
  );
}
