/*
 * Draws a row for each video with its player, its name and the buttons to open, download or delete
 * it. The names are worked out first, over the whole list, and only then are the rows sorted. In
 * each row the address decides between a link to the video's site and a download, while the
 * permissions, looked up by the video's id, decide on the delete button.
 */
import { DownloadFile } from "korvessa-ui/components/shared/download-file";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { VideoPlayer } from "korvessa-ui/components/shared/video-player";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { FilePermissions } from "korvessa-ui/containers/widgets/files-list/helpers";
import { nameOfVideo } from "korvessa-ui/containers/widgets/files-list/sort-files";
import type { File } from "korvessa-ui/containers/widgets/files-list/sort-files";
import { hasEmbedVideos } from "korvessa-utilities/common/embed-videos";
import { fileSorters } from "korvessa-utilities/common/file";
import { FILE_SORT_FIELDS } from "korvessa-utilities/constants/files";
import type { ValueOf } from "korvessa-utilities/constants/table";
import { CORDOVA_BROWSER_TARGETS } from "korvessa-utilities/lib/cordova/cordova";
import type { MouseEvent } from "korvessa-vendor/react";

type Props = Readonly<{
  videos?: readonly File[] | undefined;
  /** For those that have no name of their own. */
  sessionName?: string | undefined;
  styleName?: StyleName | undefined;
  permissions?: FilePermissions | undefined;
  /** `null` leaves them in their record's own order. */
  sortByField?: ValueOf<typeof FILE_SORT_FIELDS> | null | undefined;
  /**
   * Called for a video while its row is drawn, and gives the handler for the click. Whatever asks
   * or deletes therefore belongs in the inner function.
   */
  createConfirmedRemoveAction?: ((file: File) => (event: MouseEvent) => void) | undefined;
}>;

const OUTSIDE = { openInNewTab: true, cordovaTarget: CORDOVA_BROWSER_TARGETS.EXTERNAL } as const;

/** Videos with their players. */
export const VideoList = ({
  videos = [],
  sessionName,
  styleName = styleNameDefault,
  permissions = {},
  sortByField = FILE_SORT_FIELDS.NAME,
  createConfirmedRemoveAction: remove,
}: Props) => {
  // This has to come before sorting, because a name can depend on the place in the given list: two
  // nameless films of the session "Opening" become "Opening (1)" and "Opening (2)" in that order.
  // The sorters get these objects instead of the files, so name and position are put at their top
  // level.
  const named = videos.map((video, index) => ({
    video,
    name: nameOfVideo(video, index, videos, sessionName),
    position: video.position,
  }));
  // Only undefined takes the default, the name. null passes by it and leaves the videos as they
  // came.
  return (sortByField ? fileSorters[sortByField](named) : named).map(({ video, name }) => {
    const rights = permissions[video._id];
    const isOfService = hasEmbedVideos(video.url);
    const icon = <Icon name="fal fa-cloud-download" />;
    // Only an explicit false forbids the download; a video that says nothing about it can be
    // downloaded. Together with isOfService this leaves three cases for the name below: a link to
    // the site, a download, or plain text.
    const canDownload = !isOfService && video.isDownloadEnabled !== false;
    const download = { ...OUTSIDE, ...styleName("downloadFile", "m-icon-only m-tertiary") };
    return (
      <div key={video._id} {...styleName("listFile")}>
        <div {...styleName("itemFile")}>
          <div {...styleName("videoFile", "d-flex d-align-center")}>
            <VideoPlayer video={video} />
          </div>
          <span {...styleName("nameFile")}>
            {isOfService && (
              <AppLink to={video.url} {...OUTSIDE}>
                {name}
              </AppLink>
            )}
            {canDownload && (
              <DownloadFile file={video} downloadIcon={null} {...OUTSIDE}>
                {name}
              </DownloadFile>
            )}
            {!isOfService && !canDownload && name}
          </span>
          {isOfService && (
            <AppLink to={video.url} {...download} aria-label={`Open ${name}`}>
              {icon}
            </AppLink>
          )}
          {canDownload && (
            <DownloadFile file={video} downloadIcon={icon} {...download} aria-label={`Download ${name}`} />
          )}
          {remove && typeof rights === "object" && rights.canDelete && (
            <button
              type="button"
              {...styleName("trashFile", "m-icon-only m-tertiary")}
              aria-label={`Delete ${name}`}
              onClick={remove(video)}
            >
              <Icon name="fal fa-trash-alt" />
            </button>
          )}
        </div>
      </div>
    );
  });
};
