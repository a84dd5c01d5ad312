/*
 * Splits the files of a list into videos and others and draws each kind under its own heading,
 * inside an element whose tag the caller chooses. The view only draws what it is given: it neither
 * sorts nor divides the files itself. The exported component is the view wrapped by the two
 * composers, while the bare view can be drawn with its lists handed in directly.
 */
import { FilesList } from "korvessa-ui/components/files/files-list";
import type { FilesListProps } from "korvessa-ui/components/files/files-list";
import { VideoList } from "korvessa-ui/components/files/videos-list";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import { excludeVirtualVideos, fileListComposer } from "korvessa-ui/containers/widgets/files-list/helpers";
import type { File } from "korvessa-ui/containers/widgets/files-list/sort-files";
import { compose } from "korvessa-ui/util/compose/composer";
import plural from "korvessa-vendor/pluralize";
import { createElement } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

type Props = Omit<FilesListProps, "videosOnly" | "nonVideosOnly" | "styleName"> &
  Readonly<{
    styleName?: FilesListProps["styleName"] | undefined;
    files?: readonly File[] | undefined;
    meeting?: Readonly<{ name?: string | undefined }> | null | undefined;
    tagName?: string | undefined;
    /** Stands there when there are no files. */
    emptyStateComponent?: ReactNode;
    /** False lists the videos as the other files. */
    shouldDisplayVideoPreview?: boolean | undefined;
  }>;

/** All files of a meeting or an organisation: players for the videos, links for the others. */
export function FilesListVideoView(props: Props) {
  const { files = [], videos = [], nonVideos = [], tagName = "section", emptyStateComponent = null } = props;
  const { styleName = styleNameDefault, shouldDisplayVideoPreview = true } = props;
  const { permissions, createConfirmedRemoveAction, showDelete, sortByField, meeting } = props;
  // Only files is asked here. If it has entries while videos and nonVideos are empty, the result
  // is the outer element with nothing in it.
  if (files.length === 0) return emptyStateComponent;
  const common = { styleName, permissions, createConfirmedRemoveAction };
  const list = { ...common, showDelete, sortByField };
  // An empty list gives false, which React draws as nothing, so no heading stands alone. One video
  // is headed by the noun as it is, two or more by its plural.
  const group = (noun: string, { length }: readonly File[], children: ReactNode) =>
    length > 0 && (
      <div {...styleName("container", "files-list_group")}>
        <h3 {...styleName("heading")}>{length === 1 ? noun : plural(noun)}</h3>
        {children}
      </div>
    );
  // The tag is a text known only at run time; written as JSX, the lower-case tagName would be
  // taken for an element of that name.
  return createElement(
    tagName,
    styleName("section"),
    group(
      "Video",
      videos,
      shouldDisplayVideoPreview ? (
        <VideoList {...common} videos={videos} sessionName={meeting?.name} sortByField={sortByField} />
      ) : (
        <FilesList {...list} videos={videos} videosOnly />
      ),
    ),
    group("File", nonVideos, <FilesList {...list} nonVideos={nonVideos} nonVideosOnly />),
  );
}

export const FilesListVideo = compose(fileListComposer, excludeVirtualVideos())(FilesListVideoView);

export default FilesListVideo;
