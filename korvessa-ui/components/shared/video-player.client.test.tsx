import store from "imports/ui/store";
import { VideoPlayer } from "korvessa-ui/components/shared/video-player";
import { eventually, openPage, settle } from "korvessa-ui/testing";
import { afterAll, expect, test, vi } from "vitest";

type Report = (error: unknown, report?: unknown) => void;

/** Stands for the player of films and streams: the test says what it reports. */
const player = vi.hoisted((): { report?: Report } => ({}));
vi.mock("korvessa-ui/components/shared/video/media-player", () => ({
  default: ({ onError }: Readonly<{ onError: Report }>) => {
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
  draw(<VideoPlayer key={what} video={{ url: `/${encodeURIComponent(what)}.mp4` }} />);
  await eventually(() => expect(page.querySelector("video")).not.toBeNull());
  settle(() => player.report?.(error, report));
  expect([page.querySelector("video") !== null, page.querySelector("[role=alert]") === null]).toEqual([
    stays,
    stays,
  ]);
});
