/*
 * Renders the downloads of a session by handing the meeting, community and reader to the shared
 * file list, with deletion switched off. The inner style name comes from a hook, so it has to be
 * computed on each render, without a condition.
 */
import { FilesListVideo } from "korvessa-ui/components/files/files-videos-list";
import { useInnerStyleName } from "korvessa-ui/components/widgets/meeting-details/use-inner-style-name";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";

type Props = Readonly<{
  meeting: RecordIn<"meetings">;
  community: Community;
  personId?: string | null | undefined;
  styleName: StyleName;
}>;

/** What can be downloaded and watched besides the player's own videos. */
export const Files = ({ styleName, ...session }: Props) => (
  <FilesListVideo
    {...session}
    styleName={useInnerStyleName(styleName, "files")}
    tagName="div"
    showDelete={false}
  />
);
