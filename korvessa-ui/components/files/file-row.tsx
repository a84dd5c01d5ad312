/*
 * Draws one file as a list item that is either a row to read or a form to edit. The row holds that
 * state itself: the pencil in FileActions turns the form on, and the form's cancelCallback turns
 * it off. Sorting by hand is split in two, with the whole item as the part that moves and the
 * handle as the part that starts the move.
 */
import { FileActions, type FileActionsProps } from "korvessa-ui/components/files/file-actions";
import { AudioPlayer } from "korvessa-ui/components/shared/audio-player";
import { DownloadFile } from "korvessa-ui/components/shared/download-file";
import { Icon } from "korvessa-ui/components/shared/icon";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { FocusReturn } from "korvessa-ui/hooks/use-focus-return";
import { getIconClassNameForFile } from "korvessa-ui/util/class-names";
import { getPrettyFileSize } from "korvessa-utilities/common/file";
import { FILE_ENTITY_TYPES } from "korvessa-utilities/constants/files";
import { useSortable } from "korvessa-vendor/dnd-kit/sortable";
import { memo, Suspense, useState } from "korvessa-vendor/react";

/**
 * Imported dynamically, so that a list which is merely read need not load the form.
 */
const EditFile = lazyPart(() => import("korvessa-ui/components/widgets/files-list/edit-file"));

/**
 * The memo below compares these props shallowly. A function or object that the caller makes anew
 * at each render therefore draws all rows again.
 */
export type FileRowProps = FileActionsProps & Readonly<{ isMovable: boolean }>;

/** One file of a list. It draws again only when it has changed: a session can have hundreds. */
export const FileRow = memo(function FileRow({ isMovable, ...actions }: FileRowProps) {
  const { file, styleName, canDelete, canEdit, canToggleDownload, showDownload = true } = actions;
  const [isEditing, setIsEditing] = useState(false);
  // Downloading is allowed unless the field says otherwise. When it is false, a reader who can
  // neither edit nor delete gets the name as plain text and no download button, as both follow
  // canDownload.
  const { _id: id, isDownloadEnabled = true } = file;
  // Those who look after the file have it anyway.
  const canDownload = isDownloadEnabled || canEdit || canDelete;
  // An empty name falls back to the filename as well, which ?? would not do.
  const name = file.name || file.filename;
  // Called before the return for editing, because hooks have to run in both states. In a list with
  // a fixed order the row still calls it, but disabled.
  const { setNodeRef, setActivatorNodeRef, attributes, listeners, transform, transition, isDragging } =
    useSortable({ id, disabled: !isMovable });
  // The item has no handle and no sortable ref while it is edited, so it cannot be dragged. The id
  // in the form's name keeps the forms of two rows apart when both are open.
  if (isEditing)
    return (
      <li {...styleName("itemFile")}>
        <FocusReturn />
        <Suspense>
          <EditFile
            form={`fileForm-${id}`}
            file={file}
            styleName={styleName}
            fileEntityType={FILE_ENTITY_TYPES[file.isVideo() ? "VIDEO" : "FILE"]}
            canToggleDownload={canToggleDownload}
            cancelCallback={() => setIsEditing(false)}
          />
        </Suspense>
      </li>
    );
  // Only the vertical part of a move is used, so a row does not slip sideways: x 12 and y 40 give
  // "0 40px". The dragged row lies above its neighbours, for which zIndex needs the position
  // beside it.
  const style = {
    transition,
    translate: transform ? `0 ${transform.y}px` : undefined,
    ...(isDragging && ({ position: "relative", zIndex: 1, background: "var(--raised)" } as const)),
  };
  // The listeners sit on the handle alone, so the link and the buttons of the row keep their
  // clicks. The handle's label follows the spread attributes so that these cannot replace it. The
  // audio player is given isDownloadEnabled itself, not the wider canDownload.
  return (
    <li ref={setNodeRef} {...styleName("itemFile")} style={style}>
      {isMovable && (
        <button
          type="button"
          ref={setActivatorNodeRef}
          {...styleName("dragHandle")}
          {...attributes}
          {...listeners}
          aria-label={`Move ${file.name}`}
        >
          <Icon name="far fa-grip-lines" />
        </button>
      )}
      <span {...styleName("typeFile")}>
        <Icon name={getIconClassNameForFile(file)} />
      </span>
      <span {...styleName("nameFile")}>
        {canDownload ? (
          <DownloadFile file={file} downloadIcon={null}>
            {name}
          </DownloadFile>
        ) : (
          name
        )}{" "}
        {file.size ? <small className="files-list_size">{getPrettyFileSize(file.size)}</small> : null}
      </span>
      <FileActions
        {...actions}
        showDownload={showDownload && canDownload}
        onEdit={() => setIsEditing(true)}
      />
      {file.mimetype?.startsWith("audio/") && (
        <div {...styleName("audioFile")}>
          <AudioPlayer audio={file} isDownloadable={isDownloadEnabled} />
        </div>
      )}
    </li>
  );
});
