import { type Fields, isFields } from "korvessa-platform/ejson";
import { logZoomApi } from "korvessa-utilities/common/logs/zoom-api";
import { accessToken } from "korvessa-utilities/lib/zoom/app-token";
import { requestZoomApi, type ZoomResponse } from "korvessa-utilities/lib/zoom/request";

/** What the service tells of a meeting afterwards. Whoever asks goes on without it. */

const recordingsOf = (zoomMeetingId: string): string =>
  `meetings/${encodeURIComponent(zoomMeetingId)}/recordings`;

/** The recordings of a meeting, with the token for fetching their files; null while there are none. */
export async function getMeetingRecordings(zoomMeetingId: string): Promise<Fields | null> {
  logZoomApi("Getting meeting recording", { zoomMeetingId });
  try {
    const { statusCode, content } = await requestZoomApi("GET", recordingsOf(zoomMeetingId));
    if (statusCode !== 200 || !isFields(content)) throw new Error(`An answer with status ${statusCode}`);
    const download_token = await accessToken({ lifetime: "3h", isMainAccount: false });
    logZoomApi("Success getting meeting recording", { zoomMeetingId });
    return { ...content, download_token };
  } catch (error) {
    logZoomApi("Recording not available", { zoomMeetingId, error });
    return null;
  }
}

/** Answers false when there was nothing to remove, and null when the service has failed. */
export async function removeMeetingRecordings(zoomMeetingId: string): Promise<boolean | null> {
  logZoomApi("Removing meeting recording", { zoomMeetingId });
  try {
    const { statusCode } = await requestZoomApi("DELETE", recordingsOf(zoomMeetingId));
    const isRemoved = statusCode === 204;
    const message = isRemoved ? "Success removing meeting recording" : "Recording not found for removal";
    logZoomApi(message, { zoomMeetingId, statusCode });
    return isRemoved;
  } catch (error) {
    logZoomApi("Error removing recording", { zoomMeetingId, error });
    return null;
  }
}

/** One page of those who were in a meeting; an empty one when the service cannot say. */
export async function getParticipantReport({
  type,
  id,
  nextPageToken,
  pageSize = 300,
}: Readonly<{
  type: string;
  id: string;
  nextPageToken?: string | undefined;
  pageSize?: number;
}>): Promise<Omit<ZoomResponse, "statusCode"> & Readonly<{ statusCode?: number }>> {
  logZoomApi("Getting participant report", { type, id, pageSize });
  const next = nextPageToken ? `&next_page_token=${encodeURIComponent(nextPageToken)}` : "";
  try {
    const path = `report/${encodeURIComponent(type)}/${encodeURIComponent(id)}/participants`;
    const response = await requestZoomApi("GET", `${path}?page_size=${pageSize}${next}`);
    if (response.statusCode !== 200) throw new Error(`An answer with status ${response.statusCode}`);
    return response;
  } catch (error) {
    logZoomApi(`Meeting not available ${type}/${id}`, { error });
    return { content: [] };
  }
}
