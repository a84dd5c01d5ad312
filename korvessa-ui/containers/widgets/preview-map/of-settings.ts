/*
 * Takes the map id from the widget's configuration, fetches the map with its related data, and
 * then picks one location and its feature out of that data for the view.
 */
import { PreviewMapWidget } from "korvessa-ui/components/widgets/preview-map/preview-map";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { mapWithRelatedData } from "korvessa-ui/containers/helpers/maps/for-related-data";
import { adds, compose } from "korvessa-ui/util/compose/composer";

type Configured = Readonly<{ widgetConfig?: WidgetConfigOf<"PreviewMap"> | undefined }>;

/**
 * What the last step reads: both lists have to be there before it runs, since it searches them
 * without a check.
 */
type Found = Configured &
  Readonly<{
    locations: readonly RecordIn<"resources-locations">[];
    mapsFeatures: readonly RecordIn<"maps-features">[];
  }>;

/** Shows the map that the widget is set to show, at its place. Without one there is nothing. */
export const MapOfSettings = compose(
  adds("withMapId", ({ widgetConfig }: Configured) => ({ mapId: widgetConfig?.mapId })),
  mapWithRelatedData(),
  adds("withLocation", ({ widgetConfig, locations, mapsFeatures }: Found) => {
    // One id picks both records, the location by its own _id and the feature by its locationId.
    // Either is undefined when nothing matches.
    const wanted = widgetConfig?.locationId;
    return {
      location: locations.find(({ _id }) => _id === wanted),
      feature: mapsFeatures.find(({ locationId }) => locationId === wanted),
    };
  }),
)(PreviewMapWidget);
