/*
 * Waits for the deletion of the answered message and then moves the text of the answer from its
 * draft into a warning.
 */
import { show } from "korvessa-ui/actions/flashes";
import { deserializeEditorText } from "korvessa-ui/components/shared/editors/text-editor/text-form";
import { forgetDraft, readDraft } from "korvessa-ui/composers/with-redux-form/keep-draft";
import { useWhenDeleted } from "korvessa-ui/hooks/use-when-deleted";
import type { AppDispatch } from "korvessa-ui/store-state";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { useDispatch } from "korvessa-vendor/react-redux";

/** A form goes with the message that it answers. Gives its writer back what they had typed when somebody deletes that. */
export function useUnsentBack(form: string, parentId: string | undefined): void {
  const dispatch: AppDispatch = useDispatch();
  // The draft is read before it is forgotten, or there would be nothing left to show. A missing
  // body, or one that deserializes to nothing, ends without a warning, but the draft is forgotten
  // in that case too.
  useWhenDeleted(COLLECTIONS_NAMES.MESSAGES, parentId, () => {
    const typed = deserializeEditorText(textOf(readDraft(form), "body") ?? "");
    forgetDraft(form);
    if (!typed) return;
    const text = "The message that you were answering has been deleted. You had written:";
    dispatch(show(text, FLASH_WARNING, form, false, 0, undefined, typed));
  });
}
