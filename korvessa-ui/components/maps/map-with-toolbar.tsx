/*
 * Draws one chosen map under a search bar and a map selector. The chosen map, the selected places
 * and the view all come in as props, and changes to them go out through callbacks, so the caller
 * has to feed a choice back in before it shows. The one thing kept here is a ref to the Leaflet
 * map, which the inner map fills and the search uses to open a pop-up. Without a selected map a
 * placeholder is drawn.
 */
import { SearchBar } from "korvessa-ui/components/forms/fields/search-bar/search-bar";
import type { MapFeaturesRelated } from "korvessa-ui/components/forms/fields/search-bar/search-bar";
import { Empty } from "korvessa-ui/components/maps/empty";
import { openPopups } from "korvessa-ui/components/maps/location-popup";
import { Map } from "korvessa-ui/components/maps/map";
import type { MapProps, View } from "korvessa-ui/components/maps/map";
import { Toolbar } from "korvessa-ui/components/maps/toolbar";
import type { Map as LeafletMap } from "korvessa-vendor/leaflet";
import { useRef } from "korvessa-vendor/react";

type NamedMap = Readonly<{ _id: string; name: string }>;

/**
 * Both ids are optional: a choice may name a map without a place, and choose then passes it on but
 * opens no pop-up.
 */
type Selection = Readonly<{ locationId?: string | undefined; mapId?: string | undefined }>;

type Props = Pick<
  MapProps,
  "overlayImage" | "features" | "locations" | "selectedLocations" | "fromDetailPage"
> &
  Readonly<{
    maps?: readonly NamedMap[] | undefined;
    selectedMap?: NamedMap | null | undefined;
    /**
     * Spread onto the map as center and zoom. Strings will do: ["120", "80.5"] is turned into
     * numbers, while a centre with one value or an empty string is passed over. A usable centre
     * wins over the selected place.
     */
    selectedView?: View | undefined;
    /** What can be found, also on the other maps. */
    searchedFeatures?: MapProps["features"];
    featuresRelated?: MapFeaturesRelated | undefined;
    setSelectedMapId: (mapId: string) => void;
    selectLocationId: (place: Selection) => void;
    unselectLocationId: (locationId: string) => void;
    /**
     * Hears of a view only after a pointer, wheel or key event on the map, so the map's own
     * fitting is not reported as a choice.
     */
    selectView: (view: View) => void;
    showToggle?: boolean | undefined;
    /** Shows the map alone. */
    disableMapControls?: boolean | undefined;
  }>;

/** The event's maps, one at a time, with a search for places. */
export function MapWithToolbar(props: Props) {
  const { maps, selectedMap, selectedLocations = [], features = [], locations, overlayImage } = props;
  const { setSelectedMapId, selectLocationId, unselectLocationId, selectView, selectedView = {} } = props;
  const $map = useRef<LeafletMap>(null);
  const choose = (place: Selection): void => {
    selectLocationId(place);
    if (place.locationId) openPopups($map, { selectedLocations: [{ _id: place.locationId }], focus: true });
  };
  // Only the first selected place can decide which shape is brought into view. With none selected,
  // focusFeature stays undefined and the map begins as a whole, unless a view is given.
  const [first] = selectedLocations;
  return (
    <>
      {!props.disableMapControls && (
        <div className="map-controls">
          <SearchBar
            mapId={selectedMap?._id}
            {...{ selectedLocations, locations }}
            features={props.searchedFeatures ?? features}
            featuresRelated={props.featuresRelated}
            showToggle={props.showToggle}
            onLocationSelect={choose}
          />
          <Toolbar maps={maps} selectedMap={selectedMap} setSelectedMapId={setSelectedMapId} />
        </div>
      )}
      {selectedMap ? (
        <Map
          key={selectedMap._id}
          $map={$map}
          map={selectedMap}
          {...{ overlayImage, features, locations, selectedLocations }}
          {...selectedView}
          focusFeature={first && features.find(({ locationId }) => locationId === first._id)}
          onFeatureSelect={selectLocationId}
          onFeatureUnselect={unselectLocationId}
          onViewChange={selectView}
          fromDetailPage={props.fromDetailPage}
        />
      ) : (
        <Empty />
      )}
    </>
  );
}
