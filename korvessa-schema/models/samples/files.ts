/*
 * Pairs the schemas for files, file access logs, images and links with an example document and an
 * example update for each. The entries are keyed by collection name, and sample ties the
 * document's type to its schema at compile time.
 */
import fileSchema from "korvessa-schema/models/file";
import { FileAccessLogSchema } from "korvessa-schema/models/file-access-log";
import imageSchema from "korvessa-schema/models/image";
import linkSchema from "korvessa-schema/models/link";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, sample, type Samples, STAMPS } from "./sample";

/**
 * Spread last into the four documents, so a field of the same name written earlier in a document
 * would be overridden by the value here.
 */
const owned = { communityId: ID, ...STAMPS };

/**
 * "workflows.0.status" addresses the first array element by position, so the document needs at
 * least one workflow; its workflowId and jobId survive the update. playedSeconds is absent from
 * the access log, and $inc treats an absent field as 0, which gives 10.
 */
export const filesSamples: Samples = {
  [COLLECTIONS_NAMES.FILES]: sample(
    fileSchema,
    {
      type: "VIDEO_UPLOADED",
      name: "Keynote",
      url: "https://files.example/k.mp4",
      filename: "k.mp4",
      mimetype: "video/mp4",
      size: 1000,
      isDownloadEnabled: true,
      workflows: [{ workflowId: "w", jobId: "j", status: "Started" }],
      personId: ID,
      _meetingId: ID,
      position: 0,
      env: "production",
      ...owned,
    },
    { $set: { "workflows.0.status": "Finished", isHighlighted: true } },
  ),
  [COLLECTIONS_NAMES.FILE_ACCESS_LOGS]: sample(
    FileAccessLogSchema,
    { type: "WATCH", isVideo: true, _context: { meetingId: ID }, personId: ID, fileId: ID, ...owned },
    { $inc: { playedSeconds: 10 } },
  ),
  [COLLECTIONS_NAMES.IMAGES]: sample(
    imageSchema,
    { caption: "The hall", url: "https://files.example/a.jpg", filename: "a.jpg", ...owned },
    { $set: { altText: "A hall full of people" } },
  ),
  [COLLECTIONS_NAMES.LINKS]: sample(
    linkSchema,
    { name: "Our site", url: "https://example.org", targetBlank: true, ...owned },
    { $set: { url: "https://example.org/event" } },
  ),
};
