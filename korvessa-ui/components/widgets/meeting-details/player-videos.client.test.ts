/*
 * Checks the names that videosOf gives to prepared videos: a name that merely echoes the link
 * gives way to the meeting's, while a real title or file name stays.
 */
import { videosOf } from "korvessa-ui/components/widgets/meeting-details/player-videos";
import { FILE_TYPES } from "korvessa-utilities/constants/files";
import { expect, test } from "vitest";

test.each([
  [{ name: "watch", url: "https://www.youtube.com/watch?v=dQw4w9WgXcQ" }, "Opening"],
  [{ name: "dQw4w9WgXcQ", url: "https://youtu.be/dQw4w9WgXcQ" }, "Opening"],
  [{ name: "The harbour at dawn", url: "https://youtu.be/dQw4w9WgXcQ" }, "The harbour at dawn"],
  [{ name: "harbour.mp4", url: "https://files.example/harbour.mp4" }, "harbour.mp4"],
  [{ filename: "harbour.mp4", url: "/uploads/1" }, "harbour.mp4"],
])("%o is called %s", (file, name) => {
  // Without enabledForVirtualVideos the prepared videos would be dropped. No live meeting is
  // enabled, so the result holds the one video alone.
  const meeting = { _id: "m", name: "Opening", enabledForVirtualVideos: true, hasEnded: () => false };
  const video = { _id: "v", type: FILE_TYPES.VIDEO_EXTERNAL, ...file };
  expect(videosOf(meeting, { videos: [video as never], recordingVideos: [] })).toMatchObject([{ name }]);
});

test("films that have no names of their own are told apart", () => {
  const meeting = { _id: "m", name: "Opening", enabledForVirtualVideos: true, hasEnded: () => false };
  const videos = ["watch", "Ferries", "watch"].map((name) => {
    const url = "https://www.youtube.com/watch?v=dQw4w9WgXcQ";
    return { type: FILE_TYPES.VIDEO_EXTERNAL, name, url } as never;
  });
  const names = videosOf(meeting, { videos, recordingVideos: [] }).map(({ name }) => name);
  // The number is the place in the whole list, counted from 1, so the second unnamed film gets 3,
  // not 2.
  expect(names).toEqual(["Opening (1)", "Ferries", "Opening (3)"]);
});
