/*
 * Puts sound players, a video carousel, video cards, embedded streams and a place map on one page.
 * Sounds and videos are made in the browser by the recording helpers, so apart from one
 * deliberately absent file the samples need no media files. The module waits for the recordings
 * before it builds and renders the page. One style context, made from the query string and the
 * window width, feeds both the page's sheet and the component's own styles.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections/first";
import "korvessa-styles/base/index.css";
import { wrapper } from "korvessa-styles/styles/global/styles";
import { recordParts } from "korvessa-styles/styles/shared/record-page";
import { videoPicker } from "korvessa-styles/styles/shared/video";
import { styleContextFor } from "korvessa-styles/styles/testing";
import { AudioPlayer } from "korvessa-ui/components/shared/audio-player";
import LocationMap from "korvessa-ui/components/shared/map";
import { VideoCard } from "korvessa-ui/components/shared/video-card";
import { VideoCarousel } from "korvessa-ui/components/shared/video-carousel";
import { VideoPlayer } from "korvessa-ui/components/shared/video-player";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { withJssStyles } from "korvessa-ui/composers/with-jss-styles";
import { getCssStyles } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import { recordCircle, recordTone } from "korvessa-ui/trial/media/recordings";
import { compose } from "korvessa-ui/util/compose/composer";
import { THEMES } from "korvessa-utilities/constants/themes";
import "korvessa-vendor/fontawesome-free/index.css";
import "korvessa-vendor/fonts/index.css";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { Provider } from "korvessa-vendor/react-redux";

/** The players of sounds and videos, and the map of a place: `?theme=BLUE_ROCK`. */
const asked = new URLSearchParams(location.search).get("theme");
/**
 * A missing or unknown name falls back to GREENCON, as just values of THEMES are accepted.
 */
const theme = Object.values(THEMES).find((name) => name === asked) ?? "GREENCON";
const context = styleContextFor(undefined, { theme, isMobile: innerWidth < 600 });
getCssStyles({ jssStyles: wrapper(context), stylesId: "page", stylesVersion: 1 });
openCache();

/**
 * 180 seconds give a round length of 03:00. The native player below reuses the address under an
 * _id of its own, so the two are distinct sounds.
 */
const tone = { _id: "tone", url: recordTone(180), mimetype: "audio/wav" };
/**
 * Both recordings run at once, so the wait is about one second instead of two. Promise.all keeps
 * the order of the entries, whichever is finished first. If one fails, the module stops here and
 * nothing is rendered.
 */
const videos = await Promise.all(
  Object.entries({ firstRecording234: "#f1d87d", otherRecording234: "#69c200" }).map(
    async ([_id, colour]) => ({ _id, url: await recordCircle(colour) }),
  ),
);
/**
 * Each key becomes the id of the element around its player. The addresses have different hosts and
 * shapes, by which VideoPlayer can tell them apart, as it receives nothing but the url.
 */
const STREAMS = {
  ibm: "https://video.ibm.com/embed/123",
  boxcast: "https://boxcast.tv/view-embed/harbour-abc?a=1",
  castr: "https://player.castr.com/live_abc",
  other: "https://iframe.dacast.com/live/abc",
};

/**
 * The styles under the name Media reach the component as styleName, which it hands on to the
 * carousel and the cards. The parts they look up therefore have to be in this one styles object,
 * which is why recordParts is spread beside the container.
 */
const Media = compose(
  withAppRouter({ store }),
  withJssStyles({
    name: "Media",
    styles: {
      container: { extend: videoPicker(context), maxWidth: 640, padding: 16, "& > *": { marginBottom: 24 } },
      ...recordParts(context),
    },
  }),
  styleNames(),
)(({ styleName }: Readonly<{ styleName: StyleName }>) => (
  <main {...styleName("container")}>
    <AudioPlayer audio={tone} />
    <AudioPlayer audio={{ ...tone, _id: "native" }} native />
    <div id="lost">
      <AudioPlayer audio={{ _id: "lost", url: "/lost.wav" }} />
    </div>
    <VideoCarousel videos={videos} styleName={styleName} />
    <div className="meeting-detail-video-picker">
      <VideoCard name="Live" icon="fal fa-video" url="/live" linkText="Watch" isLive styleName={styleName} />
      <VideoCard name="Day 2" icon="fal fa-clock" helpText="Starts at 10" disabled styleName={styleName} />
    </div>
    {Object.entries(STREAMS).map(([name, url]) => (
      <div key={name} id={name}>
        <VideoPlayer video={{ url }} />
      </div>
    ))}
    <div id="map">
      <LocationMap location={{ lat: 38.7, lng: -9.1 }} content={<strong>Harbour House</strong>} />
    </div>
  </main>
));

// The store given to Provider is the same one that withAppRouter receives above, so both work on
// one state.
createRoot(document.body.appendChild(document.createElement("div"))).render(
  <Provider store={store}>
    <Media />
  </Provider>,
);
