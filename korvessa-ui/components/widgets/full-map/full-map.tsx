/*
 * Adapts the props of the full map widget to MapWithToolbar and puts the result in a widget frame.
 * Three props arrive under names of their own and are renamed on the way; the rest pass through.
 */
import { MapWithToolbar } from "korvessa-ui/components/maps/map-with-toolbar";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * Taken from the component itself, so a change to its props shows up here as a type error.
 */
type Maps = ComponentProps<typeof MapWithToolbar>;

/**
 * The three names are omitted first, so a caller can give them only in their prefixed form, with
 * the type unchanged.
 */
type Props = WidgetViewProps<"FullMap"> &
  Omit<Maps, "overlayImage" | "features" | "featuresRelated"> &
  Readonly<{
    mapOverlayImage?: Maps["overlayImage"];
    mapsFeatures?: Maps["features"];
    mapsFeaturesRelated?: Maps["featuresRelated"];
  }>;

/** All maps of the event. */
export const FullMapWidget = styleNames()((props: Props) => {
  // What is not named here stays in maps and reaches MapWithToolbar, so a new map prop needs no
  // change in this place.
  const { styleName, tagName, style, mapOverlayImage, mapsFeatures, mapsFeaturesRelated, ...maps } = props;
  return (
    <WidgetFrame {...{ styleName, tagName, style }} className={["flexlist", "attendee", "maps"]}>
      <MapWithToolbar
        {...maps}
        overlayImage={mapOverlayImage}
        features={mapsFeatures}
        featuresRelated={mapsFeaturesRelated}
      />
    </WidgetFrame>
  );
});

export default FullMapWidget;
