/*
 * Checks which reports from the media player make VideoPlayer give up, and what it shows then. The
 * real media player is replaced by a bare video element that hands its onError to the shared
 * player object, so each test draws a video, waits until the element is there and then plays the
 * part of the browser by calling that report. The tests share one page and the app's real store.
 */
import store from "imports/ui/store";
import { VideoPlayer } from "korvessa-ui/components/shared/video-player";
import { eventually, openPage, settle } from "korvessa-ui/testing";
import { afterAll, expect, test, vi } from "vitest";

type Report = (error: unknown, report?: unknown) => void;

/** Stands for the player of films and streams: the test says what it reports. */
const player = vi.hoisted((): { report?: Report } => ({}));
// VideoPlayer loads its media player by a dynamic import of this same path, so the replacement
// arrives late too. That is why each test waits for the video before it reports anything.
vi.mock("korvessa-ui/components/shared/video/media-player", () => ({
  default: ({ onError }: Readonly<{ onError: Report }>) => {
    // Set again at every drawing, so a test always calls the handler that was drawn last.
    player.report = onError;
    return <video />;
  },
}));

const { page, draw, close } = openPage(store);
afterAll(close);

test.each([
  ["a start with sound that the browser refuses", new DOMException("", "NotAllowedError"), undefined, true],
  ["a start that something else has stopped", new DOMException("", "AbortError"), undefined, true],
  ["a piece of a stream that comes late", "hlsError", { fatal: false }, true],
  ["a stream that has ended in an error", "hlsError", { fatal: true }, false],
  ["a film that is not there", new Event("error"), undefined, false],
  ["a film of an unknown kind", new DOMException("", "NotSupportedError"), undefined, false],
])("%s: the player stays, %4$s", async (what, error, report, stays) => {
  // The key differs for each row, so a failure from the row before cannot linger in the
  // component's state.
  draw(<VideoPlayer key={what} video={{ url: `/${encodeURIComponent(what)}.mp4` }} />);
  await eventually(() => expect(page.querySelector("video")).not.toBeNull());
  settle(() => player.report?.(error, report));
  // Both values are the same in every row: either the video is there without an alert, or the
  // alert has taken its place. The addresses end in .mp4, since a failed .m3u8 would have the role
  // status and not alert.
  expect([page.querySelector("video") !== null, page.querySelector("[role=alert]") === null]).toEqual([
    stays,
    stays,
  ]);
});

test.each([
  ["https://teams.example.com/l/meetup-join/19%3ameeting.v2/0?context=a.b", true],
  ["https://meet.example.com/j/123?pwd=a.b", true],
  ["https://films.example.com/watch.html", true],
  ["https://films.example.com/talk.mp4?page=1", false],
  ["/uploads/talk", false],
])("what cannot be played has a link to its own page, where it has one: %s, %s", async (url, isLinked) => {
  draw(<VideoPlayer key={url} video={{ url }} />);
  await eventually(() => expect(page.querySelector("video")).not.toBeNull());
  settle(() => player.report?.(new Event("error")));
  expect(page.querySelector("[role=alert] a")?.getAttribute("href") ?? "none").toBe(isLinked ? url : "none");
});

test("a stream that is not on yet is looked for again", async () => {
  // Only intervals are faked, so other timers still run in real time while the test waits for the
  // video.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  try {
    draw(<VideoPlayer video={{ url: "https://films.example.com/live.m3u8" }} />);
    await eventually(() => expect(page.querySelector("video")).not.toBeNull());
    settle(() => player.report?.("hlsError", { fatal: true }));
    // The last part of this address has a dot and does not end in .html, so it does not count as a
    // page and gets no link.
    expect(page.querySelector("video, a")).toBeNull();
    expect(page.textContent).toContain("not on yet");
    // Equals the interval at which VideoPlayer clears the failure of a stream, which draws the
    // media player again.
    settle(() => vi.advanceTimersByTime(10_000));
    expect(page.querySelector("video")).not.toBeNull();
  } finally {
    vi.useRealTimers();
  }
});
