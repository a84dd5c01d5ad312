/*
 * Embeds documents in the page through a frame. The address is made from the files: one link to
 * all of them when the meeting asks for that and there are at least two, otherwise a link to the
 * first. The exported FileEmbedded is this wrapper put through fileListComposer.
 */
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { fileListComposer } from "korvessa-ui/containers/widgets/files-list/helpers";
import type { File } from "korvessa-ui/containers/widgets/files-list/sort-files";
import {
  convertFilestackFilesToSlideLink,
  convertFilestackUrlToEmbeddableLink,
} from "korvessa-utilities/common/file";

type Props = Readonly<{
  meeting?:
    | Readonly<{ name?: string | undefined; showAllDocsAsPosters?: boolean | undefined }>
    | null
    | undefined;
  styleName?: StyleName | undefined;
  embeddableFiles?: readonly File[] | undefined;
}>;

/** A poster's document on the page itself, or all of them as slides. */
export const FileEmbeddedWrapper = ({
  meeting,
  styleName = styleNameDefault,
  embeddableFiles = [],
}: Props) => {
  const [first] = embeddableFiles;
  if (!first) return null;
  // A single file is shown by its own link, whatever the meeting asks for.
  const areSlides = meeting?.showAllDocsAsPosters && embeddableFiles.length > 1;
  const slides = areSlides ? convertFilestackFilesToSlideLink(embeddableFiles) : "";
  // When the slides yield no address, the first file alone is tried.
  const address = slides || convertFilestackUrlToEmbeddableLink(first);
  // Without any address nothing is drawn, rather than an empty frame.
  if (!address) return null;
  // The frame's title, which screen readers announce, is the file's name, else the meeting's, else
  // a fixed word.
  return (
    <div {...styleName("embeddedFile")}>
      <div className="container">
        <iframe src={address} title={first.name ?? meeting?.name ?? "Document"} />
      </div>
    </div>
  );
};

export const FileEmbedded = fileListComposer(FileEmbeddedWrapper);

export default FileEmbedded;
