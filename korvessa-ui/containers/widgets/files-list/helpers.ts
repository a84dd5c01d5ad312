import { getCollection } from "korvessa-platform/collection/registry";
import { byIdsData } from "korvessa-ui/containers/helpers/files";
import {
  EARLY,
  isHeldBack,
  isPlayersVideo,
  sortFiles,
} from "korvessa-ui/containers/widgets/files-list/sort-files";
import type { File, FileLists, FilesMeeting } from "korvessa-ui/containers/widgets/files-list/sort-files";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { sortBy } from "korvessa-vendor/lodash";
import { useCallback, useEffect, useEffectEvent, useRef, useState } from "korvessa-vendor/react";

type Owner = Readonly<{ _id: string; filesIds?: readonly string[] | undefined }>;

type Owners = Readonly<{
  meeting?: (Owner & FilesMeeting) | null | undefined;
  organization?: Owner | null | undefined;
}>;

type Reader = Readonly<{
  community?: Readonly<{ _id: string }> | null | undefined;
  personId?: string | null | undefined;
}>;

type Rights = ReturnType<ReturnType<typeof getCollection<"files">>["checkAllowCrud"]>;

/** What the reader may do at the page's own record, and under its id with each file. */
export type FilePermissions = Readonly<Partial<Rights> & Record<string, Rights | boolean | undefined>>;

const NONE: readonly string[] = [];

const withRights = composeWhileDrawn(
  (
    { meeting, organization, community, personId }: Owners & Reader,
    onData: OnData<Readonly<{ filesIds: readonly string[]; permissions: FilePermissions }>>,
  ) => {
    const { filesIds = NONE, _id } = meeting ?? organization ?? {};
    const context = {
      communityId: community?._id ?? "",
      userId: personId ?? "",
      ...(meeting ? { _meetingId: _id } : { _organizationId: _id }),
    };
    const files = getCollection(COLLECTIONS_NAMES.FILES);
    const ofFiles = filesIds.map((id) => [id, files.checkAllowCrud({ ...context, _id: id })]);
    onData(null, {
      filesIds,
      permissions: { ...files.checkAllowCrud(context), ...Object.fromEntries(ofFiles) },
    });
  },
  { propsToWatch: ["meeting", "organization", "community", "personId"] },
  { composerName: "fileRights" },
);

/** Longer waits than this one a browser takes for none. */
const LONGEST_WAIT = 2 ** 31 - 1;

/** Sorts the files, and again when those are released that were held back until the meeting begins. */
function useLists({
  files = [],
  filesIds,
  meeting,
}: Readonly<{ files?: File[]; filesIds: readonly string[] }> & Owners): FileLists &
  Readonly<{ recomputeFiles: () => void; clearRecomputation: () => void; filterFilesOnJoin: () => void }> {
  const [round, setRound] = useState(0);
  const timerRef = useRef<ReturnType<typeof setTimeout>>(undefined);
  const recomputeFiles = useCallback(() => setRound((round) => round + 1), []);
  const clearRecomputation = useCallback(() => clearTimeout(timerRef.current), []);
  const filterFilesOnJoin = useCallback(() => {
    recomputeFiles();
    clearRecomputation();
  }, [recomputeFiles, clearRecomputation]);
  const known = meeting ?? undefined;
  const wait = isHeldBack(known)
    ? (known?.getDurationUntilStart(0).asMilliseconds() ?? 0) - EARLY
    : undefined;
  const isWaiting = wait !== undefined;
  // The start may be moved while somebody waits for it.
  const startsAt = Number(known?.startsAt);
  const wake = useEffectEvent(() => {
    timerRef.current = setTimeout(recomputeFiles, Math.min(wait ?? 0, LONGEST_WAIT));
  });
  useEffect(() => {
    if (!isWaiting) return undefined;
    wake();
    return clearRecomputation;
    // Clocks are set while somebody waits: what is still kept back after a round waits for another.
  }, [isWaiting, startsAt, round, clearRecomputation]);
  // The cache has them in the order in which they have come, which is another one without a connection.
  const inOrder = sortBy(files, ({ _id }) => filesIds.indexOf(_id));
  return { ...sortFiles(inOrder, known), recomputeFiles, clearRecomputation, filterFilesOnJoin };
}

/** Brings the files of the page's meeting or organisation, sorted, and what the reader may do with them. */
export const fileListComposer = compose(
  withRights,
  byIdsData({ idsPropFilter: ({ filesIds }: Readonly<{ filesIds: readonly string[] }>) => filesIds }),
  adds("withFileLists", useLists),
);

type Given = Readonly<Partial<Pick<FileLists, "files" | "videos" | "nonVideos">>> & Owners;

const only = (props: Given, test: (file: File) => boolean) => ({
  files: props.files?.filter(test),
  videos: props.videos?.filter(test),
  nonVideos: props.nonVideos?.filter(test),
});

/** Leaves out what the meeting's own player shows. */
export const excludeVirtualVideos = () =>
  adds("excludeVirtualVideos", (props: Given) => {
    const { files, videos, nonVideos, meeting } = props;
    if (!meeting?.enabledForVirtualVideos) return { files, videos, nonVideos };
    return { ...only(props, (file) => !isPlayersVideo(file)), isVirtualMeetingPage: true };
  });

/** Leaves only that. */
export const withVirtualVideosOnly = () =>
  adds("withVirtualVideosOnly", (props: Given) => ({
    ...only(props, isPlayersVideo),
    isVirtualMeetingPage: props.meeting?.enabledForVirtualVideos,
  }));
