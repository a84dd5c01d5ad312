/*
 * Shows the venue as an optional picture followed by either a map or a written address. The same
 * pieces serve both forms: the words and the directions link go into the map's content, and also
 * into the address block. That block is shown directly when there is no location, and is otherwise
 * handed to the map as its instead prop.
 */
import { Image } from "korvessa-ui/components/image/image";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import LocationMap from "korvessa-ui/components/shared/map";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { PartProps } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import type { ImageRecord } from "korvessa-ui/containers/widgets/helpers/image-data";
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import type { Location } from "korvessa-vendor/google-maps";

type Props = WidgetViewProps<"Contact"> &
  Readonly<{
    css?: ((part: string) => PartProps | undefined) | undefined;
    venueImage?: ImageRecord | undefined;
    mapDraggable?: boolean | undefined;
  }>;

const MAPS = serviceAddress("mapsWeb", "https://maps.google.com/");

/** The way to the venue on foot, on the map service's own page. */
function directionsTo(location: Location | undefined, address: string | undefined): string {
  // Coordinates win over the written address. A location of lat 52.5 and lng 13.4 gives
  // daddr=52.5%2C13.4, as URLSearchParams encodes the comma. With no location and a missing or
  // empty address, daddr is left out and only the walking mode remains in the query.
  const destination = location ? `${location.lat},${location.lng}` : address;
  const query = { ...(destination && { daddr: destination }), directionsmode: "walking" };
  return `${MAPS}?${new URLSearchParams(query)}`;
}

/** Where the event takes place: a picture, a map, and the way there. */
function Contact({ styleName, tagName, style, css, widgetConfig, venueImage, mapDraggable }: Props) {
  const { venueName: name, subHeading: text, venueAddress: address, venueLocation: location } = widgetConfig;
  const link = (
    <AppLink
      {...styleName("mapLink")}
      to={directionsTo(location, address)}
      title="Open this area in Google Maps (opens a new window)"
      openInNewTab
    >
      Open in Google Maps
    </AppLink>
  );
  // Name and text are each left out when empty. The address is not among them: it appears only in
  // the written form, where no map shows the place.
  const words = (
    <>
      {name && <div {...styleName("infoName")}>{name}</div>}
      {text && <div {...styleName("infoText")}>{text}</div>}
    </>
  );
  const inWords = (
    <address {...styleName("place")}>
      <Icon name="far fa-map-marker-alt" />
      {words}
      {address && <div {...styleName("infoText")}>{address}</div>}
      {link}
    </address>
  );
  // The class for a picture depends on the record alone, whereas the picture itself also needs an
  // address. The name serves as its alternative text, and an empty one is given where there is no
  // name.
  return (
    <WidgetFrame
      styleName={styleName}
      tagName={tagName}
      style={style}
      className={venueImage && "m-has-image"}
    >
      {venueImage?.url && (
        <div {...styleName("image")}>
          <Image src={venueImage.url} alt={name ?? ""} />
        </div>
      )}
      {location ? (
        <LocationMap
          location={location}
          css={css}
          draggable={mapDraggable}
          mapTypeControl={false}
          content={
            (name || text) && (
              <div {...styleName("infoContent")}>
                {words}
                {link}
              </div>
            )
          }
          instead={inWords}
        />
      ) : (
        inWords
      )}
    </WidgetFrame>
  );
}

export default styleNames()(Contact);
