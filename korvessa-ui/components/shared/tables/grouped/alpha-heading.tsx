/*
 * Draws one heading whose class holds the raw value, while the text goes through textDisplay and
 * may look different.
 */
import type { PaginableRef } from "korvessa-ui/composers/paginable/element-refs";
import { upperFirst } from "korvessa-vendor/lodash";
import type { ReactNode, Ref } from "korvessa-vendor/react";

type Props = Readonly<{
  value: string;
  id?: string | undefined;
  textDisplay?: (value: string) => ReactNode;
  paginableRef?: PaginableRef | undefined;
  /**
   * Counts only together with paginableRef, which then wraps it.
   */
  innerRef?: Ref<never> | undefined;
}>;

/**
 * Only the first letter ends up large: "ANNA SMITH" becomes "Anna smith".
 */
const capitalized = (text: string): string => upperFirst(text.toLowerCase());

/** The letter, or the name, over a group of a list. */
export const AlphaHeading = ({ value, id, textDisplay = capitalized, paginableRef, innerRef }: Props) => (
  <div
    id={id}
    className={`flex-heading people-alpha-heading quick-skipper-heading-${value}`}
    ref={innerRef && paginableRef ? paginableRef(innerRef) : paginableRef}
  >
    <span>{textDisplay(value)}</span>
  </div>
);
