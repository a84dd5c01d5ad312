import { isLink } from "korvessa-schema/utils/persistence";
import { ATTRIBUTE_TYPE_LINKS } from "korvessa-utilities/constants/attribute-types";
import { requiredFieldValidation } from "korvessa-utilities/ui/forms/form";

type Attribute = Readonly<{
  name?: string | undefined;
  type?: string | undefined;
  optional?: boolean | undefined;
}>;

function checkLinks(links: unknown): string | undefined {
  const wrong = Array.isArray(links) ? links.map(String).find((link) => !isLink(link)) : undefined;
  return wrong === undefined ? undefined : `"${wrong}" is not the address of a web page`;
}

/** For each attribute what is wrong with an answer, by the attributes' names. Some may stay empty. */
export const answerChecks = (attributes: readonly Attribute[]) =>
  Object.fromEntries(
    attributes.map(({ name, type, optional }) => [
      name,
      (value: unknown): string | undefined =>
        (optional ? undefined : requiredFieldValidation(value)) ??
        (type === ATTRIBUTE_TYPE_LINKS ? checkLinks(value) : undefined),
    ]),
  );
