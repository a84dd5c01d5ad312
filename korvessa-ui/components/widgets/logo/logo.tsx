/*
 * Draws the logo's picture in a widget frame, with the community's name as its alternative text.
 */
import { Image } from "korvessa-ui/components/image/image";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { useCommunity } from "korvessa-ui/hooks/use-community";

type Props = WidgetViewProps<"Logo"> & Readonly<{ imageUrl?: string | undefined }>;

/** The community's logo; nothing where it has none. */
function Logo({ imageUrl, styleName, tagName }: Props) {
  // Read before the early return, as React needs the same hooks in the same order on each render.
  // Where the name is missing, the text is "Logo".
  const name = useCommunity()?.name;
  if (!imageUrl) return null;
  return (
    <WidgetFrame styleName={styleName} tagName={tagName}>
      <Image {...styleName("image")} src={imageUrl} alt={name ?? "Logo"} />
    </WidgetFrame>
  );
}

export default styleNames()(Logo);
