import { dropUpload, keepUpload, pathOf } from "korvessa-api/api/files/keep-upload";
import { sessionUser } from "korvessa-api/utils/access/session-user";
import { sendFile } from "korvessa-platform/web/files";
import { respondJson, respondText } from "korvessa-platform/web/respond";
import { route, routeForPhones } from "korvessa-platform/web/routes";
import { hasFileService, ownFiles } from "korvessa-utilities/lib/files/own-files";
import { LARGEST_UPLOAD, UPLOADS_PATH } from "korvessa-utilities/lib/files/upload-path";

const MEGABYTE = 1024 * 1024;

/** One member cannot fill the disk. */
const MOST_PER_DAY = 1000 * MEGABYTE;
const DAY = 86_400_000;

/** How many bytes each member is sending now, by their ids. */
const underWay = new Map<string, number>();

const isFull = (userId: string): boolean =>
  ownFiles
    .find({ userId, createdAt: { $gt: new Date(Date.now() - DAY) } }, { fields: { size: 1 } })
    .fetch()
    .reduce((sum, { size }) => sum + size, underWay.get(userId) ?? 0) > MOST_PER_DAY;

/** Counts a file as long as it is on its way. One that does not tell its size may have any size. */
async function whileCounted<Result>(
  userId: string,
  size: number,
  work: () => Promise<Result>,
): Promise<Result> {
  const count = (bytes: number): void => void underWay.set(userId, (underWay.get(userId) ?? 0) + bytes);
  count(size);
  try {
    return await work();
  } finally {
    count(-size);
    if (underWay.get(userId) === 0) underWay.delete(userId);
  }
}

/** Takes a file as the body, its name as `name`. Answers what a file record holds of it. */
routeForPhones(UPLOADS_PATH, async ({ headers, query, incoming }, response) => {
  const { userId } = sessionUser(headers) ?? {};
  if (!userId) return respondText(response, 401, "Please sign in to upload files");
  if (hasFileService()) return respondText(response, 403, "Files are kept by the file service");
  if (isFull(userId))
    return respondText(response, 429, "You have uploaded much today. Please go on tomorrow.");
  const [type = ""] = (headers["content-type"] ?? "").split(";");
  const mimetype = /^[\w.+-]+\/[\w.+-]+$/.test(type) ? type.toLowerCase() : "application/octet-stream";
  const filename = query.get("name") || "file";
  const size = Math.min(Number(headers["content-length"] ?? LARGEST_UPLOAD), LARGEST_UPLOAD);
  const upload = await whileCounted(userId, size, () =>
    keepUpload({ content: incoming, largest: LARGEST_UPLOAD, userId, filename, mimetype }),
  );
  if (upload.size === 0) {
    await dropUpload(upload);
    return respondText(response, 400, `${filename} is empty.`);
  }
  return respondJson(headers, response, upload);
});

/** What a browser shows without running anything that stands in it. All else, as a page or a drawing, it only saves. */
const SHOWN = /^(?:audio|video)\/|^image\/(?!svg)|^(?:application\/pdf|text\/plain)$/;

route("GET", `${UPLOADS_PATH}/*`, async ({ headers, params }, response) => {
  const [handle = "", ...tasks] = (params["*"] ?? "").split("/").toReversed();
  const file = ownFiles.findOne(handle);
  if (!file) return respondText(response, 404, "There is no such file");
  const { mimetype, filename, size } = file;
  const isSaved = !SHOWN.test(mimetype) || tasks.some((task) => task.startsWith("content=t:attachment"));
  const name = encodeURIComponent(filename).replace(
    /['()*]/g,
    (sign) => `%${sign.charCodeAt(0).toString(16)}`,
  );
  response.setHeader("Content-Type", mimetype === "text/plain" ? "text/plain; charset=utf-8" : mimetype);
  response.setHeader("Content-Disposition", `${isSaved ? "attachment" : "inline"}; filename*=UTF-8''${name}`);
  response.setHeader("Cache-Control", "private, max-age=31536000, immutable");
  if (!SHOWN.test(mimetype)) response.setHeader("Content-Security-Policy", "sandbox; default-src 'none'");
  return sendFile(response, { path: pathOf(handle), size }, headers.range);
});
