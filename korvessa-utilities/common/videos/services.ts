/*
 * Holds, for each video service, the patterns that recognise its addresses and the functions that
 * write its player's address. The named groups of a matching pattern form a VideoParts, which
 * player and query then turn into the new address. The patterns are anchored at the host, so one
 * with its scheme still in front does not match. A group that a player uses must be named in each
 * pattern of that service, or the text "undefined" lands in the address.
 */
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { table, type ValueOf } from "korvessa-utilities/constants/table";

/**
 * The values, not the keys, index VIDEO_SERVICES and become part of the name that host passes on.
 * A spelling such as "qwickcast" therefore has to stay the same here, in that record and in the
 * call of host.
 */
export const VIDEO_SERVICE = table({
  YOUTUBE: "youtube",
  VIMEO: "vimeo",
  VIMEO_EVENT: "vimeo-event",
  VIDEOEXPRESS: "videopress",
  LIVESTREAM: "livestream",
  WISTIA: "wistia",
  IBM: "ibm",
  MEDIASITE: "mediasite",
  HAIVISION: "haivision",
  QWIKCAST: "qwickcast",
  DACAST: "dacast",
  CASTR: "castr",
  WIREWAX: "wirewax",
  WHEREBY: "whereby",
  BROADCAST_CLOUD: "broadcast-cloud",
  RESIIO: "resi-io",
  AIEVOLUTION: "aievolution",
  SARDIUS: "sardius",
  BOXCAST: "boxcast",
});
export type VideoService = ValueOf<typeof VIDEO_SERVICE>;

/** What an address says of its video: `id`, and for some services a few parts more. */
export type VideoParts = Readonly<{
  id: string;
  /** The key in the address of an unlisted video, without which it does not play. */
  key?: string;
  /**
   * Livestream's player address needs the account as well as the event, which is the id.
   */
  accountId?: string;
  /**
   * The first label of the host, which Mediasite and Whereby players keep in front of their
   * domain.
   */
  slug?: string;
  prd?: string;
  events?: string;
  type?: string;
  tld?: string;
  /**
   * The whole path of a Sardius address with its leading slash; the id is only its last segment.
   */
  params?: string;
}>;

type ServiceRules = Readonly<{
  /** Page and player addresses, without scheme and query. Their named groups are the video's parts. */
  addresses: readonly RegExp[];
  /** The query parameter that holds the id where the path does not. */
  idParameter?: string;
  /** The player's address, without scheme. */
  player(video: VideoParts): string;
  /** Parameters of the player that the address can overrule. */
  query?(video: VideoParts, given: URLSearchParams): Readonly<Record<string, string>>;
  /** Parameters of the page that its player does not know. */
  dropped?: readonly string[];
}>;

const host = (service: VideoService, known: string): string => serviceAddress(`video.${service}`, known);

/** The player counts in seconds, where the page's address may say "90", "90s" or "1m30s". */
function startAt(time: string | null): Readonly<Record<string, string>> {
  // Every group is optional, so an empty text matches as well, with "" as the whole match. The
  // next line treats that like a failed match and gives no start.
  const found = /^(?:(\d+)h)?(?:(\d+)m)?(?:(\d+)s?)?$/.exec(time ?? "");
  if (!found?.[0]) return {};
  // Groups that took no part are undefined and fall back to 0. "1m30s" gives minutes "1" and
  // seconds "30", so 0 * 3600 + 1 * 60 + 30 makes "90"; a bare "90" is read as seconds.
  const [, hours = 0, minutes = 0, seconds = 0] = found;
  return { start: String(Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds)) };
}

export const VIDEO_SERVICES: Readonly<Record<VideoService, ServiceRules>> = {
  youtube: {
    addresses: [
      /^(?:www\.|m\.)?youtube(?:-nocookie)?\.com\/(?:embed|live|shorts|v)\/(?<id>[\w-]+)/,
      /^youtu\.be\/(?<id>[\w-]+)/,
      /^(?:www\.|m\.)?youtube\.com\/watch\/?$/,
    ],
    idParameter: "v",
    // The id goes into the path even when it came from the parameter v, which is why v is dropped.
    player: ({ id }) => `${host("youtube", "www.youtube.com")}/embed/${id}`,
    // The page's t becomes the player's start: t=1m30s gives start=90.
    query: (_, given) => startAt(given.get("t")),
    dropped: ["v"],
  },
  "vimeo-event": {
    addresses: [/^(?:www\.)?vimeo\.com\/event\/(?<id>\d+)/],
    player: ({ id }) => `${host("vimeo-event", "vimeo.com")}/event/${id}/embed`,
  },
  vimeo: {
    addresses: [
      /^(?:www\.)?vimeo\.com\/(?:channels\/[\w-]+\/|groups\/[\w-]+\/videos\/)?(?<id>\d+)(?:\/(?<key>[\da-f]+))?/,
      /^player\.vimeo\.com\/video\/(?<id>\d+)/,
    ],
    player: ({ id }) => `${host("vimeo", "player.vimeo.com")}/video/${id}`,
    // "vimeo.com/123/ab12" gives the id "123" and the key "ab12", which the player takes as h.
    // Without a key nothing is added.
    query: ({ key }) => ({ ...(key && { h: key }) }),
  },
  videopress: {
    addresses: [/^(?:www\.)?videopress\.com\/(?:v|embed)\/(?<id>\w+)/],
    player: ({ id }) => `${host("videopress", "videopress.com")}/embed/${id}`,
  },
  livestream: {
    addresses: [/^(?:www\.)?livestream\.com\/accounts\/(?<accountId>\d+)\/events\/(?<id>\d+)/],
    player: ({ id, accountId }) =>
      `${host("livestream", "livestream.com")}/accounts/${accountId}/events/${id}/player`,
    query: () => ({ enableInfoAndActivity: "true", defaultDrawer: "" }),
  },
  wistia: {
    addresses: [/^(?:[\w-]+\.)?wistia\.(?:com|net)\/(?:medias|embed\/(?:iframe|medias))\/(?<id>\w+)/],
    player: ({ id }) => `${host("wistia", "fast.wistia.net")}/embed/iframe/${id}`,
  },
  ibm: {
    addresses: [
      /^(?:www\.)?(?:video\.ibm\.com|ustream\.tv)\/(?:embed|channel)\/(?<id>(?:recorded\/)?[\w-]+)/,
      /^(?:www\.)?(?:video\.ibm\.com|ustream\.tv)\/(?<id>recorded\/\d+)/,
    ],
    // For a recording the id includes its prefix: "ustream.tv/recorded/123" gives "recorded/123"
    // and so "/embed/recorded/123". A channel's id stands alone.
    player: ({ id }) => `${host("ibm", "video.ibm.com")}/embed/${id}`,
  },
  mediasite: {
    addresses: [/^(?<slug>[\w-]+)\.mediasite\.com\/mediasite\/play\/(?<id>\w+)/i],
    // The slug is put in front of the host, so that host has to be the bare domain.
    player: ({ id, slug }) => `${slug}.${host("mediasite", "mediasite.com")}/Mediasite/Play/${id}`,
  },
  haivision: {
    addresses: [/^(?:[\w-]+\.)?haivision\.com\/feeds\/players\/premium\/(?<id>[\w-]+)/],
    player: ({ id }) => `${host("haivision", "hvp.haivision.com")}/feeds/players/premium/${id}`,
  },
  qwickcast: {
    addresses: [/^(?:[\w-]+\.)?qwikcast\.(?:tv|com)\/public\/qwikcast\//i],
    idParameter: "eventVideoId",
    // The path is the same for all videos; the id travels only in the query, under the parameter
    // it was read from.
    player: () => `${host("qwickcast", "events.qwikcast.tv")}/public/Qwikcast/MiniPlayer`,
    query: ({ id }) => ({ eventVideoId: id }),
  },
  dacast: {
    addresses: [/^(?:iframe|player)\.dacast\.com\/live\/(?<id>[\w-]+(?:\/[\w-]+)*)/],
    // The id may span several segments: "/live/b/1/f/2" gives "b/1/f/2", slashes included.
    player: ({ id }) => `${host("dacast", "iframe.dacast.com")}/live/${id}`,
  },
  castr: {
    addresses: [/^player\.castr\.(?:com|io)\/(?<id>[\w-]+)/],
    player: ({ id }) => `${host("castr", "player.castr.com")}/${id}`,
  },
  wirewax: {
    addresses: [/^(?:(?:www|embedder)\.)?wirewax\.com\/(?<id>\w+)/],
    player: ({ id }) => `${host("wirewax", "embedder.wirewax.com")}/${id}`,
  },
  whereby: {
    addresses: [/^(?!www\.)(?<slug>[\w-]+)\.whereby\.com\/(?<id>[\w-]+)/],
    player: ({ id, slug }) => `${slug}.${host("whereby", "whereby.com")}/${id}`,
  },
  "broadcast-cloud": {
    addresses: [/^player\.broadcast\.cloud\/(?<id>[\w-]+)/],
    player: ({ id }) => `${host("broadcast-cloud", "player.broadcast.cloud")}/${id}/default`,
  },
  "resi-io": {
    addresses: [/^control\.resi\.io\/webplayer\/video\.html$/],
    idParameter: "id",
    player: () => `${host("resi-io", "control.resi.io")}/webplayer/video.html`,
    // The id is a query parameter both on the page and in the player, so the path needs no parts.
    query: ({ id }) => ({ type: "event", id, autoplay: "false" }),
  },
  aievolution: {
    addresses: [
      /^files\.aievolution\.com\/prd\/(?<prd>[\w-]+)\/events\/(?<events>[\w-]+)\/(?<id>[\w-]+(?:\.\w+)?)/,
    ],
    // The id is a file name and keeps its extension, as in "talk.html".
    player: ({ id, prd, events }) =>
      `${host("aievolution", "files.aievolution.com")}/prd/${prd}/events/${events}/${id}`,
  },
  sardius: {
    addresses: [/^(?<type>[\w-]+)\.sardius\.(?<tld>[a-z]+)(?<params>\/(?:[\w-]+\/)*(?<id>[\w-]+)\/?)$/],
    // "embed.sardius.media/a/b" gives type "embed", tld "media" and params "/a/b". host supplies
    // only the middle label, and params brings its own slash.
    player: ({ type, tld, params }) => `${type}.${host("sardius", "sardius")}.${tld}${params}`,
  },
  boxcast: {
    addresses: [/^(?:www\.)?boxcast\.tv\/(?:view|view-embed)\/(?<id>[\w-]+)/],
    player: ({ id }) => `${host("boxcast", "boxcast.tv")}/view-embed/${id}`,
  },
};
