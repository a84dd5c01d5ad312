import { requiredFieldValidation } from "korvessa-utilities/ui/forms/form";

/** Some fields ask for an answer unless they are told not to. */
const accept = (): undefined => undefined;

/** For each attribute whether its field may stay empty. */
export const requiredAnswers = (
  attributes: readonly Readonly<{ name?: string | undefined; optional?: boolean | undefined }>[],
) =>
  Object.fromEntries(
    attributes.map(({ name, optional }) => [name, optional ? accept : requiredFieldValidation]),
  );
