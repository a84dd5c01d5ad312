/*
 * Draws the controls for one file: the switch for saving it, star, edit, download and delete. The
 * flags passed in decide which of them appear. Changes to the file take one path: an action of the
 * "files" group is dispatched and its outcome goes to tellFailure. Editing differs, as its button
 * calls onEdit and leaves the form to the row. Deleting asks first, through ConfirmAction unless
 * the caller brings a handler of its own.
 */
import appActions from "korvessa-ui/actions/app-actions";
import { tellFailure } from "korvessa-ui/components/files/tell-failure";
import { ConfirmAction } from "korvessa-ui/components/shared/confirm-action";
import type { ActionProps } from "korvessa-ui/components/shared/confirm-action";
import { DownloadFile } from "korvessa-ui/components/shared/download-file";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { File } from "korvessa-ui/containers/widgets/files-list/sort-files";
import { showFailed } from "korvessa-ui/notifications/notices";
import type { AppDispatch } from "korvessa-ui/store-state";
import type { MouseEvent } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

/**
 * A row receives these from its list and passes them through. The row makes onEdit itself, so that
 * prop is added at the component and is not listed here.
 */
export type FileActionsProps = Readonly<{
  file: File;
  styleName: StyleName;
  /**
   * The right to delete. The button needs showDelete too, which can hide it but cannot grant the
   * right.
   */
  canDelete: boolean;
  showDelete?: boolean | undefined;
  showDownload?: boolean | undefined;
  /** A star puts the file on the organisation's own page. */
  canHighlight?: boolean | undefined;
  /** How many stars there are, when all have been given. */
  highlightLimit?: number | undefined;
  canEdit?: boolean | undefined;
  /** Members may save the file. */
  canToggleDownload?: boolean | undefined;
  /** Removes the file after a question of the caller's own. */
  createConfirmedRemoveAction?: ((file: File) => (event: MouseEvent) => void) | undefined;
}>;

/**
 * Serves both ways of deleting: drawn directly with the caller's handler, or given to
 * ConfirmAction, which is why it takes ActionProps. It shows an icon without text, so actionText
 * becomes its label for screen readers.
 */
const TrashButton = ({ actionText, styleName, onClick }: ActionProps) => (
  <button
    type="button"
    {...styleName("trashFile", "m-icon-only m-tertiary")}
    aria-label={actionText}
    onClick={onClick}
  >
    <Icon name="fal fa-trash-alt" />
  </button>
);

/** What somebody may do with one file of a list. */
export function FileActions({
  file,
  styleName,
  canDelete,
  showDelete = true,
  showDownload = true,
  canHighlight = false,
  highlightLimit,
  canEdit = false,
  canToggleDownload = false,
  createConfirmedRemoveAction,
  onEdit,
}: FileActionsProps & Readonly<{ onEdit: () => void }>) {
  const dispatch = useDispatch<AppDispatch>();
  // A file that lacks these fields counts as without a star and as downloadable. The first click
  // on either control of such a file therefore stores the opposite: a star, or no download.
  const { _id: id, isHighlighted = false, isDownloadEnabled = true } = file;
  // Sends the changed fields with the file's id and leaves the rest of the record out of the
  // request.
  const change = (fields: Record<string, unknown>): void =>
    tellFailure(dispatch(appActions.getAction("files", "update")({ id, file: fields })));
  const star = (): void => {
    // The limit stops the giving of a star, not the taking away, or nobody could free one. With a
    // highlightLimit of 3, a click on a file without a star shows the notice and dispatches
    // nothing, while a click on one with a star still clears it. An undefined limit means that
    // there are stars left.
    if (!isHighlighted && highlightLimit !== undefined)
      showFailed(`Only ${highlightLimit} can have a star. Take it from another one first.`);
    else change({ isHighlighted: !isHighlighted });
  };
  // A caller's createConfirmedRemoveAction is called while drawing and returns the click handler.
  // It takes the place of ConfirmAction altogether, so it has to ask and remove by itself. The
  // action "destroy" takes a list of ids, hence the array around the one id.
  return (
    <span className="files-list_actions">
      {canToggleDownload && (
        <label className="files-list_switch">
          <input
            type="checkbox"
            checked={isDownloadEnabled}
            onChange={() => change({ isDownloadEnabled: !isDownloadEnabled })}
          />{" "}
          Can be downloaded
        </label>
      )}
      {canHighlight && (
        <button
          type="button"
          {...styleName("highlightStar", "m-icon-only m-tertiary")}
          aria-label={`Star for ${file.name}`}
          aria-pressed={isHighlighted}
          onClick={star}
        >
          <Icon name={`${isHighlighted ? "fas" : "far"} fa-star`} />
        </button>
      )}
      {canEdit && (
        <button
          type="button"
          {...styleName("downloadFile", "m-icon-only m-tertiary")}
          aria-label={`Edit ${file.name}`}
          onClick={onEdit}
        >
          <Icon name="fal fa-pencil" />
        </button>
      )}
      {showDownload && (
        <DownloadFile
          file={file}
          downloadIcon={<Icon name="fal fa-cloud-download" />}
          aria-label={`Download ${file.name}`}
          {...styleName("downloadFile", "m-icon-only m-tertiary")}
        />
      )}
      {showDelete &&
        canDelete &&
        (createConfirmedRemoveAction ? (
          <TrashButton
            actionText={`Delete ${file.name}`}
            styleName={styleName}
            onClick={createConfirmedRemoveAction(file)}
          />
        ) : (
          <ConfirmAction
            ActionComponent={TrashButton}
            actionText={`Delete ${file.name}`}
            styleName={styleName}
            dispatch={dispatch}
            okText="Delete"
            onAction={() => tellFailure(dispatch(appActions.getAction("files", "destroy")({ ids: [id] })))}
          >
            Are you sure you want to delete {file.name}?
          </ConfirmAction>
        ))}
    </span>
  );
}
