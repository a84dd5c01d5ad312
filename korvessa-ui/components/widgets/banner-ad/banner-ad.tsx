/*
 * Shows the configured advertisements in a carousel and tells the analytics when one is seen or
 * clicked. The widget turns its configuration into banners and wraps each in a Slide, which
 * watches its own place on the screen. A sighting goes back up through onSeen to the widget, whose
 * set of ids keeps repeats from being counted; a click is tracked by the slide itself, each time
 * it happens.
 */
import { Image } from "korvessa-ui/components/image/image";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { isForRouter } from "korvessa-ui/components/shared/app-link-helpers";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { pathOf } from "korvessa-ui/components/widgets/path-of";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetConfigOf, WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { useAnalytics } from "korvessa-ui/hooks/use-analytics";
import { useDeviceData } from "korvessa-ui/hooks/use-device-data";
import {
  BANNER_ADD_ITEM_SHAPE_TYPES as SHAPES,
  BANNER_ADD_ITEM_SIZE_TYPES as SIZES,
  BANNER_ADD_ITEMS_TO_DISPLAY_TYPES as ITEMS_TO_DISPLAY,
  BANNER_ADD_ROTATION_SPEED_TYPES as SPEEDS,
} from "korvessa-utilities/constants/banner-ad";
import { Suspense, useEffect, useEffectEvent, useMemo, useRef } from "korvessa-vendor/react";

const Carousel = lazyPart(() => import("korvessa-ui/components/shared/kit/carousel"));

type Banner = Readonly<{ id: string; name: string; imageUrl: string; path: string | undefined }>;

/**
 * An item without a picture gives an empty array, which flatMap drops, so it takes no place in the
 * carousel. An item without a path stays, but is drawn as a bare picture, and the statistics then
 * get the picture's address as its link.
 */
const bannersOf = ({ items }: WidgetConfigOf<"BannerAd">): Banner[] =>
  (items ?? []).flatMap(({ _id: id, imageUrl, name, imageName, route }) =>
    imageUrl ? { id, name: name ?? imageName ?? "", imageUrl, path: pathOf(route) } : [],
  );

/** What the statistics are told of an advertisement. */
const describe = ({ name, path, imageUrl }: Banner) => ({
  link_name: name,
  link_url: new URL(path ?? imageUrl, window.location.href).href,
});

type SlideProps = Readonly<{
  banner: Banner;
  /** Its size and shape. */
  className: string;
  styleName: StyleName;
  onSeen: (banner: Banner) => void;
}>;

function Slide({ banner, className, styleName, onSeen }: SlideProps) {
  const element = useRef<HTMLDivElement>(null);
  const { track } = useAnalytics();
  // The effect below runs once for a mounted slide, yet this event function sees the banner and
  // onSeen of the latest render. With onSeen as an ordinary dependency the observer would be
  // rebuilt after each render of the widget, since that function is new each time.
  const see = useEffectEvent(() => onSeen(banner));
  useEffect(() => {
    if (!element.current) return undefined;
    // The threshold asks for a report when half of the slide's area is crossed, so an edge peeping
    // in is not meant to count as a view.
    const observer = new IntersectionObserver(([entry]) => entry?.isIntersecting && see(), {
      threshold: 0.5,
    });
    observer.observe(element.current);
    // Without this the observer would go on watching after the slide has left the page.
    return () => observer.disconnect();
  }, []);
  const { name, imageUrl, path } = banner;
  const picture = <Image src={imageUrl} alt={name} />;
  return (
    <div {...styleName("slideContent", className)} ref={element}>
      {path ? (
        <AppLink
          to={path}
          openInNewTab={!isForRouter(path)}
          onClick={() => track("BANNER_AD_CLICK", describe(banner))}
        >
          {picture}
        </AppLink>
      ) : (
        picture
      )}
    </div>
  );
}

const LARGE: readonly string[] = [SIZES.LARGE, SIZES.XLARGE, SIZES.FULL];

/** Advertisements that take turns, and rest while somebody points at them. */
export const BannerAdWidget = styleNames()(({
  styleName,
  tagName,
  style,
  widgetConfig,
}: WidgetViewProps<"BannerAd">) => {
  const { track } = useAnalytics();
  const { isMobile } = useDeviceData({ name: "BannerAd" });
  // Kept in a ref so that it outlasts renders, and so that adding an id does not cause another
  // one. It starts empty again when the widget is mounted anew.
  const seen = useRef(new Set<string>());
  const banners = useMemo(() => bannersOf(widgetConfig), [widgetConfig]);
  /** Each counts once for a visit of the page, however often its turn comes. */
  const onSeen = (banner: Banner): void => {
    if (seen.current.has(banner.id)) return;
    seen.current.add(banner.id);
    track("BANNER_AD_VIEW", describe(banner));
  };
  // This return has to stay below the hooks, which must run in the same order on each render. With
  // no banner left, not even the frame is drawn.
  if (banners.length === 0) return null;
  const speed = widgetConfig.rotationSpeed ?? SPEEDS.NORMAL;
  // The number shown is the smallest of what is asked for, what there is room for and how many
  // banners exist. With three asked for, medium size and five banners, a phone shows min(3, 2, 5)
  // = 2 and a wider device min(3, 3, 5) = 3; a single banner gives 1 on both.
  const atOnce = widgetConfig.itemsToDisplay ?? ITEMS_TO_DISPLAY.ONE;
  const isTall = widgetConfig.itemShape === SHAPES.TALL;
  const size = widgetConfig.itemSize ?? SIZES.MEDIUM;
  // On a phone there is room for two, and for one alone of those that are large.
  const room = isMobile ? (LARGE.includes(size) ? 1 : 2) : atOnce;
  const className = `m-${size}${isTall ? " m-tall" : ""}`;
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
      <Suspense>
        <Carousel
          autoplay={!window.matchMedia("(prefers-reduced-motion: reduce)").matches}
          autoplaySpeed={speed}
          pauseOnHover
          pauseOnFocus
          draggable
          slidesToShow={Math.min(atOnce, room, banners.length)}
        >
          {banners.map((banner) => (
            <div key={banner.id} {...styleName("slide")}>
              <Slide banner={banner} className={className} styleName={styleName} onSeen={onSeen} />
            </div>
          ))}
        </Carousel>
      </Suspense>
    </WidgetFrame>
  );
});
