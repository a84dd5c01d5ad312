/*
 * Runs `chooseAndUpload` from the browser's file dialog to its callbacks, with the sending and the
 * fitting of pictures replaced by fakes. `choose` starts it, puts files into the dialog's input,
 * fires `change` and gathers what was taken and refused. The table then tries one rule or failure
 * per case; both fakes pick their special outcomes by file name.
 */
import { chooseAndUpload } from "korvessa-ui/components/forms/fields/single-file-picker/choose-and-upload";
import { uploadFile } from "korvessa-utilities/lib/files/upload";
import { LARGEST_UPLOAD } from "korvessa-utilities/lib/files/upload-path";
import { expect, test, vi } from "vitest";

// Vitest lifts `vi.mock` above the imports, so `chooseAndUpload` already gets the fake when it
// loads.
vi.mock("korvessa-utilities/lib/files/upload", () => ({ uploadFile: vi.fn() }));
// The emulated page draws no pictures.
vi.mock("korvessa-ui/components/forms/fields/single-file-picker/fit-picture", () => ({
  fitPicture: async (file: File) => {
    if (file.name === "broken.png") throw new Error("broken.png cannot be read as a picture.");
    // One byte is left of "photo.png", so a file of 11 bytes passes the limit of 10 only if it is
    // measured after fitting.
    return file.name === "photo.png" ? new File(["x"], file.name, { type: file.type }) : file;
  },
}));

const LIMITS = { accept: ["image/png", "image/vnd.microsoft.icon"], maxFiles: 2, maxSize: 10 };

/** The member chooses these files in the browser's own dialog. */
async function choose(files: readonly File[], limits: object = {}) {
  // Progress is told before the loss, so "lost.png" fails halfway and not at the start.
  vi.mocked(uploadFile).mockImplementation(async ({ name, type, size }, onProgress) => {
    onProgress?.(0.5);
    if (name === "lost.png") throw new Error("The file could not be sent. Please try again.");
    return { url: `/uploads/${name}`, filename: name, mimetype: type, size };
  });
  const taken: string[] = [];
  const refused: string[] = [];
  const onProgress = vi.fn();
  chooseAndUpload({
    ...LIMITS,
    ...limits,
    onProgress,
    onSuccess: ({ filename }) => taken.push(filename),
    onError: (error) => refused.push(String(error)),
  });
  // The input has to be in the document as soon as `chooseAndUpload` returns, as nothing is
  // awaited before this.
  const input = document.querySelector<HTMLInputElement>("input[type=file]");
  if (!input) throw new Error("No dialog");
  // A plain array cannot be assigned to `files`; an own property hides the browser's accessor.
  Object.defineProperty(input, "files", { value: files });
  input.dispatchEvent(new Event("change"));
  await vi.waitFor(() => expect(taken.length + refused.length).toBeGreaterThan(0));
  // An input left behind would be found first by the next case, so its removal is awaited as well.
  await vi.waitFor(() => expect(document.querySelector("input[type=file]")).toBeNull());
  return { taken, refused, onProgress };
}

/**
 * Each "x" is one byte, so `size` is the file's true size; the usual 5 stays below the limit of
 * 10.
 */
const file = (name: string, type: string, size = 5) => new File(["x".repeat(size)], name, { type });

/** A file that says how large it is, without its bytes. */
const hugeFile = () =>
  Object.defineProperty(file("a.png", "image/png"), "size", { value: LARGEST_UPLOAD + 1 });

// After the title come the files, the limits that replace those of `LIMITS`, the names taken and a
// part of the refusal. An `accept` of undefined replaces the list too, and so lifts it.
test.each([
  ["is of the right kind", [file("a.png", "image/png")], {}, "a.png", ""],
  ["has the kind's other name", [file("a.ico", "image/x-icon")], {}, "a.ico", ""],
  ["is of another kind", [file("a.pdf", "application/pdf")], {}, "", "These are: PNG, ICO."],
  ["may be of any kind", [file("a.pdf", "application/pdf")], { accept: undefined }, "a.pdf", ""],
  ["is known by its ending", [file("a.PDF", "")], { accept: ".pdf, image/*" }, "a.PDF", ""],
  ["is empty", [file("a.png", "image/png", 0)], {}, "", "is empty"],
  ["is too large", [file("a.png", "image/png", 11)], {}, "", "At most"],
  ["is small enough once it fits", [file("photo.png", "image/png", 11)], {}, "photo.png", ""],
  ["is more than the server takes", [hugeFile()], { maxSize: Infinity }, "", "At most 200 MB"],
  ["is one too many", [1, 2, 3].map((at) => file(`${at}.png`, "image/png")), {}, "", "at most 2 files"],
  ["holds no picture", [file("broken.png", "image/png")], {}, "", "cannot be read"],
  ["does not arrive", [file("lost.png", "image/png")], {}, "", "try again"],
])("a file that %s", async (_, files, limits, expected, reason) => {
  const { taken, refused } = await choose(files, limits);
  expect(taken.join()).toBe(expected);
  expect(refused.join()).toContain(reason);
  // Any text contains "", so only this count shows that nothing was refused. Three files against a
  // limit of two give one refusal, not three.
  expect(refused.length).toBe(reason ? 1 : 0);
});
