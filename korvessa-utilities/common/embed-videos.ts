import { sanitizeHtmlFromText } from "korvessa-utilities/common/strip-html";
import {
  VIDEO_SERVICE,
  VIDEO_SERVICES,
  type VideoParts,
  type VideoService,
} from "korvessa-utilities/common/videos/services";
import { URL_REGEX } from "korvessa-utilities/constants/url";
import { valuesOf } from "korvessa-utilities/constants/table";
import { encode } from "korvessa-vendor/html-entities";

export { VIDEO_SERVICE };

export type Video = VideoParts & Readonly<{ service: VideoService; embedUrl: string }>;

function toUrl(address: string): URL | undefined {
  const text = address.trim();
  const withScheme = /^[a-z][\w+.-]*:/i.test(text) ? text : `https://${text.replace(/^\/\//, "")}`;
  const url = URL.canParse(withScheme) ? new URL(withScheme) : undefined;
  return url && /^https?:$/.test(url.protocol) ? url : undefined;
}

function readParts(service: VideoService, url: URL): VideoParts | undefined {
  const { addresses, idParameter } = VIDEO_SERVICES[service];
  const page = `${url.hostname}${url.pathname}`;
  for (const address of addresses) {
    const found = address.exec(page);
    if (!found) continue;
    const id = found.groups?.["id"] ?? (idParameter && url.searchParams.get(idParameter));
    if (id) return { ...found.groups, id };
  }
  return undefined;
}

function getEmbedUrl(service: VideoService, video: VideoParts, given: URLSearchParams): string {
  const { player, query, dropped = [] } = VIDEO_SERVICES[service];
  const parameters = new URLSearchParams(query?.(video, given));
  for (const name of new Set(given.keys())) {
    if (dropped.includes(name)) continue;
    parameters.delete(name);
    for (const value of given.getAll(name)) parameters.append(name, value);
  }
  return `https://${player(video)}${parameters.size > 0 ? `?${parameters}` : ""}`;
}

/** The video of a known service that an address leads to, with the address of its player. */
export function getVideoService(address: string | null | undefined): Video | undefined {
  const url = address ? toUrl(address) : undefined;
  if (!url) return undefined;
  for (const service of valuesOf(VIDEO_SERVICE)) {
    const video = readParts(service, url);
    if (video) return { ...video, service, embedUrl: getEmbedUrl(service, video, url.searchParams) };
  }
  return undefined;
}

/** The same as a reference; without `service` and `id` for an address of no known service. */
export function getVideo(address: string | null | undefined): Partial<Omit<Video, "embedUrl">> {
  const { embedUrl: _embedUrl, ...video } = getVideoService(address) ?? {};
  return video;
}

type Attribute = string | number | boolean | null | undefined;

type ServiceFrameOptions = Readonly<{
  [name: string]: Attribute | readonly string[];
  /** What the service's frames may do beyond what all may. */
  allowedFeatures?: readonly string[];
}>;

/** Attributes of every frame, and under a service's name those of its frames alone. */
export type FrameOptions = Readonly<Record<string, Attribute | ServiceFrameOptions>>;

const FEATURES = ["accelerometer", "autoplay", "encrypted-media", "gyroscope", "picture-in-picture"];

const isService = (name: string): boolean => valuesOf(VIDEO_SERVICE).some((service) => service === name);

function frameHtml({ service, embedUrl }: Video, options: FrameOptions): string {
  const ofService = options[service];
  const { allowedFeatures = [], ...own } = typeof ofService === "object" && ofService ? ofService : {};
  const attributes = {
    class: `g-embeded-video_frame ${service}`,
    src: embedUrl,
    allow: [...FEATURES, ...allowedFeatures].join("; "),
    allowfullscreen: true,
    mozallowfullscreen: true,
    msallowfullscreen: true,
    oallowfullscreen: true,
    webkitallowfullscreen: true,
    frameborder: 0,
    ...Object.fromEntries(Object.entries(options).filter(([name]) => !isService(name))),
    ...own,
  };
  const text = Object.entries(attributes)
    .filter(([, value]) => value !== null && value !== undefined)
    .map(([name, value]) => `${name}="${encode(String(value))}" `);
  return `<div class="g-embeded-video"><iframe ${text.join("")}></iframe></div>`;
}

/** The video to which an address leads that stands in HTML. */
const findVideo = (addressInHtml: string): Video | undefined =>
  getVideoService(addressInHtml.replaceAll("&amp;", "&"));

/** Whether it is worth reading the HTML as a tree: some address in it leads to a video. */
const mayHoldVideo = (html: string): boolean => (html.match(URL_REGEX) ?? []).some(findVideo);

/**
 * The HTML with each bare link to a video, and each text that is one, replaced by the video's player. A link with
 * words of its own stays a link. HTML without videos comes back as it was; with one, it comes back cleaned.
 */
export function getHtmlWithEmbedVideos(html: string, options: FrameOptions = {}): string {
  const whole = /[\s<]/.test(html.trim()) ? undefined : findVideo(html);
  if (whole) return frameHtml(whole, options);
  if (!mayHoldVideo(html)) return html;

  let hasVideo = false;
  const embed = (address: string, text: string): string | undefined => {
    const video = getVideoService(address);
    if (!video || getVideoService(text)?.embedUrl !== video.embedUrl) return undefined;
    hasVideo = true;
    return frameHtml(video, options);
  };
  const embedded = sanitizeHtmlFromText(html, { transformLinks: embed, transformText: embed });
  return hasVideo ? embedded : html;
}

/** Whether an address, or a link in HTML, leads to a video that the embedding turns into a player. */
export const hasEmbedVideos = (html: string | null | undefined): boolean =>
  Boolean(html) && getHtmlWithEmbedVideos(html ?? "") !== html;

/** Brings a live stream that has fallen behind by more than the grace period back to its live edge. */
export function forceMediaSeek({
  media,
  gracePeriod = 10,
}: {
  media: Pick<HTMLMediaElement, "seekable" | "currentTime">;
  gracePeriod?: number;
}): void {
  const { seekable } = media;
  if (seekable.length === 0) return;
  const edge = seekable.end(seekable.length - 1);
  if (edge - media.currentTime > gracePeriod) media.currentTime = edge;
}
