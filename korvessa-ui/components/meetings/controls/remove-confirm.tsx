/*
 * Offers two ways to cancel the selected meetings, with or without a notice to the attendees. Both
 * buttons share one handler and differ just in the options that reach remove.
 */
import { ActionButton } from "korvessa-ui/components/shared/lists/toolbar-buttons/action-button";
import type { RemoveConfirmProps } from "korvessa-ui/components/shared/lists/toolbar-buttons/delete-button";
import { textOf } from "korvessa-utilities/common/operation";

/** Asks whether those who take part are to hear that the selected meetings are canceled. */
export function RemoveConfirm({ community, count, text, remove, onDone }: RemoveConfirmProps) {
  // Takes the options while drawing and returns the click handler, so nothing is removed before a
  // click.
  const cancel = (options: object) => (): void => {
    // The confirmation is spread last, so no option can undo it. onDone follows at once, without
    // waiting for a result.
    remove({ ...options, alreadyConfirmed: true });
    onDone();
  };
  return (
    <div className="remove-confirm">
      <p>
        <strong>{`You've selected ${count} ${text}.`}</strong>
      </p>
      <p>{`Cancel the selected ${text} at ${textOf(community, "name") ?? ""} and notify the attendees.`}</p>
      <ActionButton icon="far fa-bell" id="cancel.and.notify" text="Cancel and Notify" onClick={cancel({})} />
      <p>Cancel the selected meetings without notifying the attendees.</p>
      <ActionButton
        icon="far fa-bell-slash"
        id="cancel.silently"
        text="Cancel Silently"
        onClick={cancel({ _skipCreateCancelCampaign: true })}
      />
    </div>
  );
}
