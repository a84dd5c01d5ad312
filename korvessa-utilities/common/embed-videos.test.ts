/*
 * Checks how video addresses become players: one table of addresses that must be recognized, one
 * of those that must not, then whole pieces of HTML and the jump of a live stream. Expected
 * addresses and markup are written out in full, so the order of query parameters and attributes
 * counts. The tests share only a frame counter.
 */
import { expect, test } from "vitest";
import {
  forceMediaSeek,
  getHtmlWithEmbedVideos,
  getVideo,
  getVideoService,
  hasEmbedVideos,
} from "korvessa-utilities/common/embed-videos";

// Parameters that the service adds come first and those of the address follow, so `t=1m30s` yields
// `start=90&t=1m30s`. An address without a scheme is read as https.
test.each([
  [
    "https://www.youtube.com/watch?v=a-B_3&t=90s",
    "youtube",
    "https://www.youtube.com/embed/a-B_3?start=90&t=90s",
  ],
  ["youtu.be/abc?t=1m30s", "youtube", "https://www.youtube.com/embed/abc?start=90&t=1m30s"],
  ["https://vimeo.com/123?h=x", "vimeo", "https://player.vimeo.com/video/123?h=x"],
  ["https://vimeo.com/123/ab4", "vimeo", "https://player.vimeo.com/video/123?h=ab4"],
  ["https://vimeo.com/event/123", "vimeo-event", "https://vimeo.com/event/123/embed"],
  [
    "https://livestream.com/accounts/1/events/2?defaultDrawer=feed",
    "livestream",
    "https://livestream.com/accounts/1/events/2/player?enableInfoAndActivity=true&defaultDrawer=feed",
  ],
  [
    "https://acme.mediasite.com/Mediasite/Play/ab12",
    "mediasite",
    "https://acme.mediasite.com/Mediasite/Play/ab12",
  ],
  [
    "https://control.resi.io/webplayer/video.html?id=7&autoplay=true",
    "resi-io",
    "https://control.resi.io/webplayer/video.html?type=event&id=7&autoplay=true",
  ],
  ["https://play.sardius.media/a/b", "sardius", "https://play.sardius.media/a/b"],
  ["https://acme.whereby.com/room", "whereby", "https://acme.whereby.com/room"],
])("%s is a video of %s", (address, service, embedUrl) => {
  expect(getVideoService(address)).toMatchObject({ service, embedUrl });
});

// `javascript:` already counts as a scheme, so no https is put before it and the protocol check
// refuses it.
test.each([
  "https://example.com/watch?v=abc",
  "javascript:alert('youtu.be/a')",
  "youtube.com",
  "",
  undefined,
])("%j is no video", (address) => {
  expect(getVideo(address)).toEqual({});
  expect(hasEmbedVideos(address)).toBe(false);
});

const count = (html: string): number => html.split("<iframe").length - 1;

// The words "my talk" lead to no video, so that link stays and two of the three addresses become
// frames.
test("bare links and texts become players, links with words stay", () => {
  const address = "https://youtu.be/abc?a=1&amp;b=2";
  const html = `<p>${address}</p><p><a href="${address}">${address}</a></p><p><a href="${address}">my talk</a></p>`;
  const embedded = getHtmlWithEmbedVideos(html, { title: "x", youtube: { allowedFeatures: ["camera"] } });
  expect(count(embedded)).toBe(2);
  expect(embedded).toContain(">my talk</a>");
  expect(embedded).toContain('src="https://www.youtube.com/embed/abc?a=1&amp;b=2"');
  expect(embedded).toContain('picture-in-picture; camera" ');
  expect(embedded).toContain('title="x"');
  // Without blanks or tags the input is taken as one address: `&amp;` is decoded before parsing
  // and encoded again in the frame.
  expect(getHtmlWithEmbedVideos("https://vimeo.com/1?a=1&amp;b=2")).toMatch(
    /^<div class="g-embeded-video"><iframe .*\?a=1&amp;b=2".*<\/div>$/,
  );
});

test("what was text stays text beside a video", () => {
  const html =
    "<p>https://youtu.be/abc</p><p>&lt;img src=x onerror=alert(1)&gt;</p><img src=x onerror=alert(1)>";
  const embedded = getHtmlWithEmbedVideos(html);
  expect(embedded).toContain('<p>&lt;img src=x onerror=alert(1)&gt;</p><img src="x">');
  // A quote within the address must not close `src` and leave `onload` as an attribute.
  const quoted = getHtmlWithEmbedVideos(`<p>https://youtu.be/abc?x="onload="alert(1)</p>`);
  expect(quoted).not.toMatch(/<iframe[^>]* onload=/);
});

test("a stream that lags jumps to its live edge", () => {
  const media = (currentTime: number) => ({
    currentTime,
    seekable: { length: 1, start: () => 0, end: () => 100 },
  });
  // With the default grace of 10, a lag of 5 is left alone and one of 30 moves to 100.
  const [near, far] = [media(95), media(70)];
  forceMediaSeek({ media: near });
  forceMediaSeek({ media: far });
  expect([near.currentTime, far.currentTime]).toEqual([95, 100]);
});
