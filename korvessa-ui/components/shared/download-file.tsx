/*
 * Draws a link that saves a file in one of two ways. A file on another host is fetched by script
 * in the browser, with a spinner meanwhile; a file of the file service, or any file within
 * Cordova, is left to the link's own address. The click handler serves both ways and logs the
 * download in either case.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { AppLinkProps } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { useFileDownloadLogger } from "korvessa-ui/hooks/use-file-access";
import { getIconClassNameForFile } from "korvessa-ui/util/class-names";
import { downloadExternalUrl } from "korvessa-utilities/common/download";
import { getFileDownloadLink } from "korvessa-utilities/common/file";
import { isFilepickerUrl } from "korvessa-utilities/common/offline";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { useState } from "korvessa-vendor/react";
import type { MouseEvent, ReactNode } from "korvessa-vendor/react";

/**
 * Joins what the logger and the icon helper ask of a file, so that one object can be handed to
 * both.
 */
type StoredFile = Parameters<typeof useFileDownloadLogger>[0] &
  Parameters<typeof getIconClassNameForFile>[0] &
  Readonly<{ url?: string | undefined; filename?: string | undefined; name?: string | undefined }>;

type Props = Omit<AppLinkProps, "to" | "children"> &
  Readonly<{
    file: StoredFile;
    children?: ReactNode | ((state: Readonly<{ isLoading: boolean }>) => ReactNode);
    /** Nothing, and an icon only stands there while the file is on its way. */
    downloadIcon?: ReactNode;
    forceIsLoading?: boolean;
  }>;

/** Saves a stored file, and notes that it was. */
export function DownloadFile({
  file,
  children,
  downloadIcon = <Icon name={getIconClassNameForFile(file)} />,
  forceIsLoading = false,
  onClick,
  ...rest
}: Props) {
  const [isLoading, setIsLoading] = useState(false);
  const logFileDownload = useFileDownloadLogger(file);
  // A missing filename falls back to the name, and that to an empty text.
  const { url = "", name = "", filename = name } = file;
  const isOnFileService = isFilepickerUrl(url);
  // Other hosts open a file instead of saving it. A phone has to leave both to its own browser.
  const isFetched = !isOnFileService && !isCordova();

  const download = (event: MouseEvent): void => {
    // Keeps the click from elements around the link. The default action is not prevented, so a
    // link with an address is still followed.
    event.stopPropagation();
    onClick?.(event);
    if (isFetched) {
      // Serves success and failure alike, or the spinner would go on after a failed download.
      const end = (): void => setIsLoading(false);
      setIsLoading(true);
      void downloadExternalUrl(url, name, { onReady: end, onFail: end });
    }
    // Logs at the click, without waiting for a fetched file to arrive.
    logFileDownload();
  };
  // Used only when nothing is fetched; a fetched file leaves the link without an address, so the
  // click does not open it as well.
  const address = isOnFileService ? getFileDownloadLink({ url, filename }) : url;
  // The forced state changes the icon and aria-busy, while a children function is told only of
  // this component's own loading.
  const isWaiting = isLoading || forceIsLoading;
  return (
    <AppLink
      data-cy="file-download-a-tag"
      {...rest}
      openInNewTab
      to={isFetched ? undefined : address}
      aria-busy={isWaiting}
      onClick={download}
    >
      {isWaiting ? <Icon name="far fa-circle-notch fa-spin" /> : downloadIcon}
      {typeof children === "function" ? children({ isLoading }) : children}
    </AppLink>
  );
}
