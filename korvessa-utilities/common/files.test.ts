/*
 * Pins down the exact addresses and values that the helpers for files, images and attachments give
 * for known input. The tables hold pairs of input and expected output, and the addresses in the
 * first are worked out while the tests are collected, before any test runs. The image test also
 * changes the shared public settings, since cropImage reads its key from them at each call, and
 * puts them back when it ends.
 */
import { settings } from "korvessa-platform/settings";
import {
  hasAttachmentsFromText,
  hasContentFromTextWithAttachments,
  parseAttachments,
} from "korvessa-utilities/common/attachments";
import {
  convertFilestackFilesToSlideLink,
  convertFilestackUrlToDownloadLink,
  convertFilestackUrlToEmbeddableLink,
  convertFilestackUrlToPreviewLink,
  getPrettyFileSize,
  getSizeFromBase64,
  sortFilesByName,
} from "korvessa-utilities/common/file";
import { cropImage, resizeImage } from "korvessa-utilities/common/images";
import { transformUrlForCaching } from "korvessa-utilities/common/offline";
import { expect, onTestFinished, test } from "vitest";

const HOST = "https://cdn.filestackcontent.com";
const pdf = { url: `${HOST}/HANDLE`, mimetype: "application/pdf", type: "FILE_UPLOADED" } as const;
const own = { ...pdf, url: "/example-event/plan.pdf" } as const;
const video = { url: `${HOST}/VIDEO`, mimetype: "video/mp4", type: "VIDEO_UPLOADED" } as const;

test.each([
  [
    "a download",
    convertFilestackUrlToDownloadLink({ ...pdf, filename: 'a $& "b".pdf' }),
    `${HOST}/content=t:attachment,f:"a%20%24%26%20%22b%22.pdf"/HANDLE`,
  ],
  ["a first page", convertFilestackUrlToPreviewLink(pdf), `${HOST}/output=format:png,page:1/HANDLE`],
  ["no first page of a video", convertFilestackUrlToPreviewLink(video), ""],
  [
    "a file from elsewhere",
    convertFilestackUrlToPreviewLink({ ...video, url: "https://a.org/b" }),
    "https://a.org/b",
  ],
  ["a viewer", convertFilestackUrlToEmbeddableLink(pdf), `${HOST}/preview/HANDLE`],
  [
    "slides",
    convertFilestackFilesToSlideLink([pdf, video, pdf]),
    "//cdn.filestackcontent.com/slide=engine:mupdf/[HANDLE,HANDLE]",
  ],
  ["a download from elsewhere", convertFilestackUrlToDownloadLink({ ...own, filename: "a.pdf" }), own.url],
  ["a document of the site's own", convertFilestackUrlToEmbeddableLink(own), own.url],
  [
    "no page that could run something",
    convertFilestackUrlToEmbeddableLink({ ...own, mimetype: "text/html" }),
    "",
  ],
  ["no slides of other hosts' files", convertFilestackFilesToSlideLink([own, own]), ""],
  ["no slides of videos", convertFilestackFilesToSlideLink([video]), ""],
  ["a copy to keep", transformUrlForCaching(pdf.url), `${HOST}/cache=expiry:31556926/HANDLE`],
  [
    "an old copy to keep",
    transformUrlForCaching("https://www.filepicker.io/api/file/H"),
    "https://www.filepicker.io/cache=expiry:31556926/H",
  ],
])("the file service's address for %s", (_, address, expected) => expect(address).toBe(expected));

// The unit is chosen before rounding: 1048575 bytes are 1023.999 KB, still short of a MB, and so
// read "1024 KB".
test.each([
  [0, "Unknown"],
  [1023, "1023 B"],
  [1024, "1.00 KB"],
  [1536, "1.50 KB"],
  [1024 ** 2 - 1, "1024 KB"],
  [1024 ** 3 * 42, "42.0 GB"],
])("%i bytes are %s", (bytes, text) => expect(getPrettyFileSize(bytes)).toBe(text));

test("files are measured and sorted", () => {
  // YQ== is the single byte of "a"; the padding must not be counted.
  expect([getSizeFromBase64(""), getSizeFromBase64("YQ==")]).toEqual([0, 1]);
  // A name may stand in either field, and a file with neither comes first. By character code "Á"
  // would follow "c", so the expected order needs a comparison that knows accents.
  const files = [{ name: "b" }, { filename: "Á" }, { name: "c" }, { size: 5 }];
  expect(sortFilesByName(files)).toEqual([{ size: 5 }, { filename: "Á" }, { name: "b" }, { name: "c" }]);
});

test("images are resized by the file service when there is one", () => {
  const url = "https://process.filestackapi.com/KEY/resize=width:9/HANDLE";
  expect(cropImage(url, { width: 5 })).toBe(url);
  const { filepickerKey } = settings.public;
  // Registered before the key is changed, so the old value returns even when an expectation below
  // fails.
  onTestFinished(() => void Object.assign(settings.public, { filepickerKey }));
  Object.assign(settings.public, { filepickerKey: "KEY" });
  // Just the handle after the last slash is kept, so the old resize=width:9 does not pile up with
  // the new size.
  expect(cropImage(url, { width: 5, format: "jpg" })).toBe(
    `${HOST}/KEY/resize=fit:crop,width:5/output=format:jpg/HANDLE`,
  );
  expect(resizeImage("https://a.org/b.png", { height: 7 })).toBe(
    `${HOST}/KEY/resize=fit:max,height:7/https://a.org/b.png`,
  );
  // The default image has a path of this app, which the service cannot fetch, so it stays
  // unresized even with a key.
  expect(cropImage(null)).toMatch(/^\/.*default\.png$/);
  expect(cropImage("data:image/png;base64,AA==", { width: 5 })).toBe("data:image/png;base64,AA==");
});

test.each([
  ["<p></p>", false, false],
  ['<p><img id="a" src="/b.png"></p>', false, true],
  ['<img src="/b.png"><p>text</p>', true, true],
  ["<p>one</p>", true, false],
])("%s has content: %s, attachments: %s", (html, content, attachments) => {
  // Text makes content, an image alone does not.
  expect(hasContentFromTextWithAttachments(html)).toBe(content);
  expect(hasAttachmentsFromText(html)).toBe(attachments);
  expect(parseAttachments({ feed: html })).toHaveLength(attachments ? 1 : 0);
});
