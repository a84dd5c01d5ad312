import { FilesListVideo } from "korvessa-ui/components/files/files-videos-list";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useCallback } from "korvessa-vendor/react";

type Props = Readonly<{
  meeting: RecordIn<"meetings">;
  community: Community;
  personId?: string | null | undefined;
  styleName: StyleName;
}>;

/** The parts by which the list would be a widget of its own. */
const OF_WIDGETS: readonly unknown[] = ["section", "container"];

/** What can be downloaded and watched besides the player's own videos. */
export function Files({ styleName, ...session }: Props) {
  const within = useCallback<StyleName>(
    (part, ...classNames) => styleName(OF_WIDGETS.includes(part) ? "files" : part, ...classNames),
    [styleName],
  );
  return <FilesListVideo {...session} styleName={within} tagName="div" showDelete={false} />;
}

export default Files;
