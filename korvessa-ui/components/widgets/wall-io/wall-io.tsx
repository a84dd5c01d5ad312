/*
 * Opens an outside wall in a container once the widget is mounted, and shows a failure notice with
 * the plain address if that does not work.
 */
import { EmbedFailure } from "korvessa-ui/components/widgets/outside-embed";
import { wallAddress } from "korvessa-ui/components/widgets/wall-io/wall-address";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { createElement, useEffect, useEffectEvent, useRef, useState } from "korvessa-vendor/react";
import { openWall } from "korvessa-utilities/lib/embeds/walls-io";

/** A wall of posts from many networks, which an outside service gathers. */
function WallIo({ styleName, tagName = "section", style, widgetConfig }: WidgetViewProps<"WallIo">) {
  const container = useRef<HTMLDivElement>(null);
  const [hasFailed, setHasFailed] = useState(false);
  const { wallUrl, wallName: title, notScrollable: growsWithContent = false } = widgetConfig;
  // As an effect event it reads the current settings without making them dependencies, so changed
  // settings do not open the wall again.
  const open = useEffectEvent(() => {
    if (!container.current || !wallUrl) return undefined;
    const wall = { address: wallAddress(wallUrl, widgetConfig), title, growsWithContent };
    return openWall(container.current, wall, { onFailure: () => setHasFailed(true) });
  });
  // Runs on mount only. What `openWall` returns is handed to React as the effect's cleanup.
  useEffect(() => open(), []);
  if (!wallUrl) return null;
  // After a failure the container is hidden but stays mounted, so the ref keeps its element.
  return createElement(
    tagName,
    { ...styleName("section"), style },
    hasFailed && <EmbedFailure service="Walls.io" address={wallUrl} />,
    <div {...styleName("container")} ref={container} hidden={hasFailed} />,
  );
}

export const WallIoWidget = styleNames()(WallIo);
