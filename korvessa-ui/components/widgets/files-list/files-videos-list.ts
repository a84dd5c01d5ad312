import { FilesListVideo } from "korvessa-ui/components/files/files-videos-list";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";

/** The files of the page's meeting or organisation. */
export const FilesListWidget = styleNames()(FilesListVideo);
