import { isLink } from "korvessa-schema/utils/persistence";
import { ATTRIBUTE_TYPE_LINKS } from "korvessa-utilities/constants/attribute-types";
import { requiredFieldValidation } from "korvessa-utilities/ui/forms/form";

type Attribute = Readonly<{
  name?: string | undefined;
  labelSetId?: string | undefined;
  type?: string | undefined;
  optional?: boolean | undefined;
}>;

function checkLinks(links: unknown): string | undefined {
  const wrong = Array.isArray(links) ? links.map(String).find((link) => !isLink(link)) : undefined;
  return wrong === undefined ? undefined : `"${wrong}" is not the address of a web page`;
}

/** Under which an attribute's check is found: its name, which labels need not have. */
export const checkKey = ({ name, labelSetId }: Pick<Attribute, "name" | "labelSetId">): string =>
  name || labelSetId || "";

/** For each attribute what is wrong with an answer. Some may stay empty. */
export const answerChecks = (attributes: readonly Attribute[]) =>
  Object.fromEntries(
    attributes.map(({ name, labelSetId, type, optional }) => [
      checkKey({ name, labelSetId }),
      (value: unknown): string | undefined =>
        (optional ? undefined : requiredFieldValidation(value)) ??
        (type === ATTRIBUTE_TYPE_LINKS ? checkLinks(value) : undefined),
    ]),
  );
