/*
 * Asks the server whether an attribute's label is free, and fails with an error under label if it
 * is taken.
 */
import { isAvailable } from "korvessa-ui/components/forms/helpers/validators/is-available";

type Values = Readonly<{ _id?: string; label?: string | null; collectionName?: string }>;
type Props = Readonly<{ communityId?: string | null | undefined }>;

/** No other attribute of the same records has the label. */
async function labelValidator(
  { _id, label, collectionName }: Values,
  _: unknown,
  { communityId }: Props,
): Promise<void> {
  // An empty label passes without a call, so this does not make the label required.
  if (!label) return;
  await isAvailable(
    "profiles/attributes#isLabelAvailable",
    { _id, label, communityId, collectionName },
    { label: "Label is already in use." },
  );
}

export default labelValidator;
