/*
 * Shows the file of a form field and lets the member replace or remove it. The upload dialog
 * reports back through callbacks: progress holds the form and fills the bar, success puts the
 * file's address into the form field, and failure leaves the file as it was. What was chosen here
 * hides the file from the props until both have the same address; from then on the props decide
 * again.
 */
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { showFileUploadDialog } from "korvessa-ui/components/forms/fields/single-file-picker/file-upload-api";
import type { UploadOptions } from "korvessa-ui/components/forms/fields/single-file-picker/file-upload-api";
import { Image } from "korvessa-ui/components/image/image";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { holdForm } from "korvessa-ui/composers/with-redux-form/on-its-way";
import { useIsHere } from "korvessa-ui/hooks/use-is-here";
import { showFailed } from "korvessa-ui/notifications/notices";
import { getIconClassNameForMimeType } from "korvessa-ui/util/class-names";
import { clsx } from "korvessa-vendor/clsx";
import type { PickedFile } from "korvessa-vendor/filestack";
import { useRef, useState } from "korvessa-vendor/react";

type PresentFile = Readonly<{
  url?: string | null | undefined;
  filename?: string | null | undefined;
  mimetype?: string | null | undefined;
}>;

export type SingleFilePickerProps = Readonly<{
  buttonLabel?: string | undefined;
  /** The file that is there. */
  fileObject?: PresentFile | null | undefined;
  /** Sets a field of the form. */
  changeReduxFormValue?: ((field: string, value: unknown) => void) | undefined;
  /** The field that gets the file's address. */
  fileIdFieldName?: string | undefined;
  options?: UploadOptions | undefined;
  onSuccess?: ((file: PickedFile) => void) | undefined;
  onError?: ((error: unknown) => void) | undefined;
  disabled?: boolean | undefined;
  className?: string | undefined;
}>;

/**
 * Consulted only for a file that has a name but no mimetype.
 */
const PICTURE = /\.(?:png|jpe?g|gif|webp|svg|ico)$/i;

/** A file whose kind nobody has told is taken for a picture, as the dialog asks for pictures by default. */
const isPicture = ({ mimetype, filename }: PresentFile): boolean =>
  mimetype ? mimetype.startsWith("image/") : !filename || PICTURE.test(filename);

const Shown = ({ file }: Readonly<{ file: PresentFile }>) =>
  isPicture(file) ? (
    <Image
      className="file-picker_image"
      src={file.url ?? undefined}
      alt={file.filename ?? "The present picture"}
    />
  ) : (
    <AppLink className="file-picker_file" to={file.url ?? undefined} openInNewTab>
      <Icon name={getIconClassNameForMimeType(file.mimetype ?? "")} /> {file.filename ?? "The present file"}
    </AppLink>
  );

/** One file of a form: shows it, takes another in its place, or removes it. */
export function SingleFilePickerField({
  buttonLabel = "Upload file",
  fileObject,
  changeReduxFormValue,
  fileIdFieldName,
  options,
  onSuccess,
  onError,
  disabled = false,
  className,
}: SingleFilePickerProps) {
  // Undefined while nothing was done here, null after a removal.
  const [chosen, setChosen] = useState<PickedFile | null>();
  // From 0 to 1 while an upload reports progress, otherwise undefined. Compare it with undefined,
  // not by truth: 0 already means that an upload runs, and it disables both buttons.
  const [part, setPart] = useState<number>();
  const isHere = useIsHere();
  const placeRef = useRef<HTMLDivElement>(null);
  // Once it is stored, the record tells what is there: a colleague may put another one in its place.
  if (chosen !== undefined && (chosen?.url || undefined) === (fileObject?.url || undefined))
    setChosen(undefined);
  // A removal leaves null here, which hides the old file even while the props still carry it.
  const file = chosen === undefined ? fileObject : chosen;

  // Serves both a new file and a removal; null clears the form field as well. Without a
  // fileIdFieldName the form is left alone and only the view changes.
  const take = (next: PickedFile | null): void => {
    setChosen(next);
    setPart(undefined);
    if (fileIdFieldName) changeReduxFormValue?.(fileIdFieldName, next?.url ?? null);
  };
  const upload = (): void => {
    // Whoever saves the form meanwhile means the new file.
    let end: ReturnType<typeof holdForm> | undefined;
    showFileUploadDialog({
      options: {
        ...options,
        // Comes after the spread, so it takes the place of an onProgress given in options.
        onProgress: (now) => {
          // Only the first report takes hold of the form; later ones keep the same hold. When this
          // server keeps the files, the first report is 0 and comes before the file is prepared,
          // so the wait covers that too. A file service reports no progress, so end stays
          // undefined and the calls to it below do nothing.
          end ??= holdForm(placeRef.current);
          setPart(now);
        },
      },
      onSuccess: (picked) => {
        // The upload may outlast the form. Its field can then no longer be set, so the hold ends
        // with false and the member is told by name which file was not saved.
        if (!isHere()) {
          end?.(false);
          showFailed(`${picked.filename} was not saved: its form was left before the upload was done.`);
          return;
        }
        take(picked);
        onSuccess?.(picked);
        // Last on purpose: the form field must have the new address before the form is let go.
        end?.(true);
      },
      // Also runs for a file refused before any progress, when there is no hold to end. The chosen
      // file is not touched, so the earlier one stays in view, and clearing the part enables the
      // buttons again.
      onError: (error) => {
        end?.(false);
        setPart(undefined);
        onError?.(error);
      },
    });
  };
  return (
    <div ref={placeRef} className={clsx(className, "file-picker")}>
      {file?.url && <Shown file={file} />}
      <div className="file-picker_actions">
        <Button
          type="button"
          buttonStyles={["secondary", "small"]}
          icon="upload"
          label={file?.url ? "Replace" : buttonLabel}
          disabled={disabled || part !== undefined}
          loading={part !== undefined}
          onClick={upload}
        />
        {file?.url && (
          <Button
            type="button"
            buttonStyles={["tertiary", "small"]}
            icon="trash-alt"
            label="Remove"
            disabled={disabled || part !== undefined}
            onClick={() => take(null)}
          />
        )}
      </div>
      {part !== undefined && <progress className="file-picker_progress" value={part} aria-label="Uploaded" />}
    </div>
  );
}
