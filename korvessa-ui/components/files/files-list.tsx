/*
 * Chooses, sorts and draws the files of a record, and turns a finished drag into stored moves. The
 * list keeps no order of its own: a drop dispatches actions, and the new order has to come back
 * through the props. The ids follow the order drawn and serve both the sortable context and move,
 * so positions found in them match what the reader sees.
 */
import appActions from "korvessa-ui/actions/app-actions";
import { FileRow } from "korvessa-ui/components/files/file-row";
import { tellFailure } from "korvessa-ui/components/files/tell-failure";
import type { FileRowProps } from "korvessa-ui/components/files/file-row";
import type { FilePermissions } from "korvessa-ui/containers/widgets/files-list/helpers";
import type { File } from "korvessa-ui/containers/widgets/files-list/sort-files";
import type { AppDispatch } from "korvessa-ui/store-state";
import { announceMoves } from "korvessa-ui/util/announce-moves";
import { fileSorters } from "korvessa-utilities/common/file";
import { FILE_HIGHLIGHT_LIMIT_BY_ORG, FILE_SORT_FIELDS } from "korvessa-utilities/constants/files";
import type { ValueOf } from "korvessa-utilities/constants/table";
import { DndContext, KeyboardSensor, PointerSensor, useSensor, useSensors } from "korvessa-vendor/dnd-kit";
import type { DragEndEvent } from "korvessa-vendor/dnd-kit";
import {
  SortableContext,
  sortableKeyboardCoordinates,
  verticalListSortingStrategy,
} from "korvessa-vendor/dnd-kit/sortable";
import { useDispatch } from "korvessa-vendor/react-redux";

/**
 * The row's props that are the same for the whole list. What differs by file or depends on the
 * list, such as canDelete and highlightLimit, is worked out below.
 */
export type FilesListProps = Pick<
  FileRowProps,
  | "styleName"
  | "createConfirmedRemoveAction"
  | "canHighlight"
  | "canEdit"
  | "canToggleDownload"
  | "showDownload"
  | "showDelete"
> &
  Readonly<{
    videos?: readonly File[] | undefined;
    nonVideos?: readonly File[] | undefined;
    /**
     * Each of these two flags leaves out the other kind. Both together leave nothing.
     */
    videosOnly?: boolean | undefined;
    nonVideosOnly?: boolean | undefined;
    permissions?: FilePermissions | undefined;
    /** `null` leaves them in their record's own order. */
    sortByField?: ValueOf<typeof FILE_SORT_FIELDS> | null | undefined;
    /** False lets the files be put into another order. */
    isDragDisabled?: boolean | undefined;
  }>;

/** Documents or videos, with what their reader may do with them. */
export function FilesList({
  videos = [],
  nonVideos = [],
  videosOnly = false,
  nonVideosOnly = false,
  permissions = {},
  sortByField = FILE_SORT_FIELDS.NAME,
  isDragDisabled = true,
  styleName,
  ...row
}: FilesListProps) {
  const dispatch = useDispatch<AppDispatch>();
  const sensors = useSensors(
    useSensor(PointerSensor),
    useSensor(KeyboardSensor, { coordinateGetter: sortableKeyboardCoordinates }),
  );
  // Without a sorter this order stands, with the videos first. A list to be ordered by hand needs
  // sortByField to be null, since a sorter would arrange the files by its field again.
  const chosen = [...(nonVideosOnly ? [] : videos), ...(videosOnly ? [] : nonVideos)];
  const files = sortByField ? fileSorters[sortByField](chosen) : chosen;
  const highlighted = files.filter(({ isHighlighted }) => isHighlighted).length;
  // A list of both kinds goes by the limit for files. The rows get the number once it is reached:
  // with a limit of 3, two stars pass undefined and three pass 3.
  const limit = FILE_HIGHLIGHT_LIMIT_BY_ORG[videosOnly ? "videos" : "files"];

  const ids = files.map(({ _id }) => _id);
  // Take the files a, b, c, d. Dragging a onto c puts it behind c: b, c, a, d. Dragging d onto b
  // puts it behind a, the one before b: a, d, b, c.
  const move = ({ active, over }: DragEndEvent): void => {
    // A drop outside the rows has no over. Its id is then not found, which gives -1 and ends the
    // move in the next line, as does a drop on the same place.
    const [from, to] = [active.id, over?.id].map((id) => ids.indexOf(String(id)));
    if (from === undefined || to === undefined || to < 0 || from === to) return;
    const id = String(active.id);
    const put = (moved: string, afterId: string | undefined): void => {
      if (afterId) tellFailure(dispatch(appActions.getAction("files", "move")({ id: moved, afterId })));
    };
    // A file is put behind another one. In front of the first it gets by two steps.
    put(id, to > from ? ids[to] : (ids[to - 1] ?? ids[0]));
    // The second step to the front. Dragging c onto a has first put c behind a, giving a, c, b, d;
    // now a goes behind c, giving c, a, b, d. The two have to be dispatched in this order.
    if (to === 0 && ids[0]) put(ids[0], id);
  };
  const rows = files.map((file) => {
    // A file without an entry, or with one that is not an object, cannot be deleted.
    const rights = permissions[file._id];
    return (
      <FileRow
        key={file._id}
        {...row}
        styleName={styleName}
        file={file}
        canDelete={typeof rights === "object" && rights.canDelete}
        isMovable={!isDragDisabled}
        highlightLimit={highlighted >= limit ? limit : undefined}
      />
    );
  });
  const list = <ul {...styleName("listFile", "files-list")}>{rows}</ul>;
  // A fixed order needs no drag context, as the rows' sortable hooks are disabled then. Otherwise
  // the moves are announced to screen readers, with the filename for a file that has no name.
  return isDragDisabled ? (
    list
  ) : (
    <DndContext
      sensors={sensors}
      onDragEnd={move}
      accessibility={announceMoves(files.map(({ _id, name, filename }) => ({ _id, name: name || filename })))}
    >
      <SortableContext items={ids} strategy={verticalListSortingStrategy}>
        {list}
      </SortableContext>
    </DndContext>
  );
}
