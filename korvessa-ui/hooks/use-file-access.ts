import { logFileAccessMethod, updateFileAccessMethod } from "korvessa-api/api/files/methods/log-access";
import { SystemEventType } from "korvessa-schema/models/system-events/system-event";
import { useAnalytics } from "korvessa-ui/hooks/use-analytics";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { _console } from "korvessa-utilities/common/console";
import { FILE_ACCESS_TYPES } from "korvessa-utilities/constants/files";
import { call } from "korvessa-utilities/lib/ddp/call";
import { useCallback, useState } from "korvessa-vendor/react";

type AccessedFile = Readonly<{
  _id: string;
  name?: string | null | undefined;
  isVideo?: () => boolean;
  isLiveMeetingVideo?: boolean | null | undefined;
}>;

const SECOND = 1000;

/** Answers what a report says of the file and of the place where it is opened. */
function useDescription(file: AccessedFile) {
  const appRouter = useAppRouter();
  return useCallback(() => {
    const { meetingId, organizationId } = appRouter?.getPathParams() ?? {};
    return {
      fileId: file._id,
      fileName: file.name ?? undefined,
      isVideo: file.isVideo?.() ?? false,
      _context: { meetingId, organizationId },
    };
  }, [appRouter, file]);
}

type Description = ReturnType<ReturnType<typeof useDescription>>;
type NewRecord = Parameters<typeof logFileAccessMethod.call>[0]["doc"];

/** Answers what notes that the file has been downloaded. */
export function useFileDownloadLogger(file: AccessedFile): () => void {
  const { track } = useAnalytics();
  const describe = useDescription(file);
  return useCallback(() => {
    const description = describe();
    call(logFileAccessMethod, { doc: { ...description, type: FILE_ACCESS_TYPES.DOWNLOAD } }, (error) => {
      if (error !== undefined) _console.error("A download could not be noted", error);
    });
    const { _context, ...values } = description;
    track(SystemEventType.FILE_DOWNLOADED, { ...values, ..._context });
  }, [track, describe]);
}

const noteFailure = (error: unknown): void => {
  if (error !== undefined) _console.error("Watching a video could not be noted", error);
};

const createRecord = (doc: NewRecord): Promise<string | undefined> =>
  new Promise((resolve) => {
    call(logFileAccessMethod, { doc }, (error, id) => {
      noteFailure(error);
      resolve(id);
    });
  });

export type PlayerReport = Readonly<{
  isPlaying: boolean;
  /** Counts what has been watched so far, and goes on. */
  flush?: boolean;
}>;

/** How long one component's member watches a video. */
class Watching {
  /** When they have begun to watch what is not counted yet. */
  #since: number | undefined;
  /** The id of the server's record; a promise, as the player may stop before the server has answered. */
  #record: Promise<string | undefined> | undefined;
  #hasLaunched: boolean;
  #place: Description["_context"] | undefined;

  constructor(hasLaunched: boolean) {
    this.#hasLaunched = hasLaunched;
  }

  /** On whose page they have begun. Whoever goes on to another page stops only when they are there. */
  begunAt(place: Description["_context"]): Description["_context"] {
    this.#place ??= place;
    return this.#place;
  }

  /** Answers the seconds to be told to the statistics, if this report is one for them. */
  report(
    { isPlaying, flush = false }: PlayerReport,
    { fileId, ...description }: Description,
    hasLaunched: boolean,
  ): number | undefined {
    const since = this.#since;
    if (since === undefined && !isPlaying) return undefined;
    const isNew = !this.#record || (hasLaunched && !this.#hasLaunched);
    this.#hasLaunched ||= hasLaunched;

    const now = Date.now();
    const hasToCount = since !== undefined && (!isPlaying || flush);
    const seconds = hasToCount ? Math.trunc((now - since) / SECOND) : 0;
    if (flush) this.#since = now;
    else this.#since = isPlaying ? (since ?? now) : undefined;

    if (isNew) this.#create({ ...description, fileId, type: FILE_ACCESS_TYPES.WATCH });
    else
      this.#update({
        ...description,
        endedAt: new Date(now),
        ...(seconds > 0 && { _plusPlayedSeconds: seconds }),
      });
    return flush || (!isNew && !isPlaying) ? seconds : undefined;
  }

  #create(doc: NewRecord): void {
    const record = createRecord(doc).then((id) => {
      // The next report tries again.
      if (!id && this.#record === record) this.#record = undefined;
      return id;
    });
    this.#record = record;
  }

  #update(changes: Parameters<typeof updateFileAccessMethod.call>[0]["changes"]): void {
    void this.#record?.then((_id) => {
      if (_id) call(updateFileAccessMethod, { selector: { _id }, changes }, noteFailure);
    });
  }
}

/**
 * Answers what a player calls when it starts, stops, and from time to time in between. How long the video was watched
 * is noted once for each visit, and anew when the event is launched meanwhile.
 */
export function useVideoWatchLogger(file: AccessedFile): (report: PlayerReport) => void {
  const { track } = useAnalytics();
  const describe = useDescription(file);
  const hasLaunched = Boolean(useCommunity()?.launchedDate);
  const [watching] = useState(() => new Watching(hasLaunched));
  return useCallback(
    (report) => {
      if (file.isLiveMeetingVideo) return;
      const present = describe();
      const description = { ...present, _context: watching.begunAt(present._context) };
      const value = watching.report(report, description, hasLaunched);
      if (value !== undefined)
        track(SystemEventType.VIDEO_WATCHED, { ...description, ...description._context, value });
    },
    [file, describe, hasLaunched, watching, track],
  );
}
