/*
 * Renders one letter as a link that reports its upper-case form and index on a click; the shape of
 * that report, SkipTo, also serves the hours, with a Date as its value.
 */
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";

export type SkipTo<Value> = Readonly<{ value: Value; index: number }>;

type Props = Readonly<{ letter: string; index: number; onQuickSkip?: (target: SkipTo<string>) => void }>;

/** Leads to a letter. */
export const Letter = ({ letter, index, onQuickSkip }: Props) => (
  <li>
    <a
      {...BUTTON_ROLE}
      aria-label={`Go to ${letter.toUpperCase()}`}
      onClick={() => onQuickSkip?.({ value: letter.toUpperCase(), index })}
    >
      {letter}
    </a>
  </li>
);
