import type { ListAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import { ATTRIBUTE_TYPE_STRING } from "korvessa-utilities/constants/attribute-types";
import type { Sort } from "korvessa-utilities/constants/filter-targets";

/** Letters lead through a list that is sorted by a text. */
export const isQuickSkippable = (
  attributes: readonly ListAttribute[] = [],
  [first]: readonly Sort[] = [],
): boolean =>
  first !== undefined &&
  attributes.some(({ name, type }) => name === first.field && type === ATTRIBUTE_TYPE_STRING);
