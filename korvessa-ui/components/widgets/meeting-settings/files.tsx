import { FilesList } from "korvessa-ui/components/files/files-list";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import {
  excludeVirtualVideos,
  fileListComposer,
  withVirtualVideosOnly,
} from "korvessa-ui/containers/widgets/files-list/helpers";
import { compose } from "korvessa-ui/util/compose/composer";

/** The session's files, without those that its player shows. */
export const MeetingSettingsFilesList = compose(
  fileListComposer,
  excludeVirtualVideos(),
  styleNames(),
)(FilesList);

/** The videos that the session's player shows. */
export const MeetingSettingsVideosList = compose(
  fileListComposer,
  withVirtualVideosOnly(),
  styleNames(),
)(FilesList);
