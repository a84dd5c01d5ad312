/*
 * Renders an organisation profile's banner picture inside the common widget frame, cropped to one
 * fixed size.
 */
import { Image } from "korvessa-ui/components/image/image";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { cropImage } from "korvessa-utilities/common/images";

/**
 * Handed to cropImage for each banner. The settings form names the same 1170 by 145 pixels in its
 * help text, so change both together.
 */
const SIZE = { width: 1170, height: 145 };

type Props = WidgetViewProps<"OrganizationHeaderBanner"> &
  Readonly<{ profile?: RecordIn<"organizations-profiles"> | undefined }>;

/** The picture above an organisation's page, where it has one. */
const OrganizationHeaderBannerWidget = styleNames()(function OrganizationHeaderBannerWidget({
  profile,
  styleName,
  tagName,
  style,
}: Props) {
  const url = profile?.headerBanner?.url;
  // Returning before the frame is built means that a missing profile, or one without a banner
  // address, leaves no empty box.
  if (!url) return null;
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
      <Image {...styleName("banner")} src={cropImage(url, SIZE)} alt={`${profile.name}'s header banner`} />
    </WidgetFrame>
  );
});

export default OrganizationHeaderBannerWidget;
