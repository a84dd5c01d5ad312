/*
 * Shows the field for choosing recipients, without the current person, above a button that calls
 * `onDone`. The button stays disabled while `recipientsIds` is missing or empty, so this step
 * cannot be finished without a recipient.
 */
import { Recipients } from "korvessa-ui/components/messages/form/recipients";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";

type Props = Readonly<{
  recipientsIds?: readonly string[] | undefined;
  onDone: () => void;
  className?: string | undefined;
  styleName: StyleName;
}>;

/** Chooses who is invited to a private meeting. */
export const RecipientsPicker = ({ recipientsIds, onDone, className, styleName }: Props) => (
  <>
    <Recipients className={className} recipientsIds={recipientsIds} excludeCurrentPerson />
    <button
      type="button"
      {...styleName("button")}
      disabled={!recipientsIds?.length}
      onClick={onDone}
      data-cy="add-recipients"
    >
      Add Recipients
    </button>
  </>
);
