/*
 * Draws a form's two closing buttons. Saving has no handler here: the first button is of type
 * "submit", so it must stand inside the form whose submission it starts. Cancelling is a plain
 * button that calls `onCancel`.
 */
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";

type Props = Readonly<{
  /**
   * Holds back only the submit button; cancelling stays possible.
   */
  disabled?: boolean | undefined;
  /**
   * Marks the button as busy by class, `loading` and `aria-busy`, but does not add to its
   * `disabled` here.
   */
  submitButtonLoading?: boolean | undefined;
  /** There is something to save. */
  canSave?: boolean | undefined;
  onCancel?: (() => void) | undefined;
  submitButtonLabel?: string | undefined;
  cancelButtonLabel?: string | undefined;
  /**
   * Called with the base class and a modifier, which is false while nothing loads; its result is
   * spread onto the button.
   */
  styleName?: StyleName | undefined;
}>;

/** The end of a form: send it, or leave it. */
export const ButtonBar = ({
  disabled = false,
  submitButtonLoading = false,
  canSave = true,
  onCancel,
  submitButtonLabel = "Save",
  cancelButtonLabel = "Cancel",
  styleName = styleNameDefault,
}: Props) => (
  <div className="form-actions">
    <Button
      {...styleName("button", submitButtonLoading && "m-loading")}
      isAppButton
      type="submit"
      label={submitButtonLabel}
      loading={submitButtonLoading}
      aria-busy={submitButtonLoading}
      disabled={disabled || !canSave}
      data-cy="submit-btn"
    />
    <Button
      {...styleName("button", "m-tertiary")}
      isAppButton
      type="button"
      label={cancelButtonLabel}
      onClick={() => onCancel?.()}
      data-cy="cancel-btn"
    />
  </div>
);

export default ButtonBar;
