/*
 * Draws the loading picture and logs what is waited for. `Loading` logs whenever it is drawn, even
 * if it then shows nothing.
 */
import { Image } from "korvessa-ui/components/image/image";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";

export type LoadingProps = Readonly<{
  /** Says in the log what is waited for. */
  logMessage?: string | undefined;
  displayLoading?: boolean | undefined;
}>;

export function logLoading(name: string, { logMessage, displayLoading = true }: LoadingProps): void {
  // Without a message nothing is logged. The name "Loading" with the message "x" and no display
  // gives "Loading:x * not displaying".
  if (logMessage) logAppInitialization(`${name}:${logMessage}${displayLoading ? "" : " * not displaying"}`);
}

export const LoadingImage = () => <Image src="/packages/korvessa-styles/images/loading.svg" alt="Loading" />;

/** Stands where something is still to come. */
export function Loading({ logMessage, displayLoading = true }: LoadingProps) {
  logLoading("Loading", { logMessage, displayLoading });
  return displayLoading ? (
    <div className="loading" role="status">
      <LoadingImage />
    </div>
  ) : null;
}
