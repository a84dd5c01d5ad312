/*
 * Draws one link for each character of the alphabet beside a list that is sorted by a text. A
 * click on a letter comes back through skip, which tells the owner first and then has the list
 * scrolled.
 */
import type { ListAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import { isQuickSkippable } from "korvessa-ui/components/shared/quick-skipper/letters/helpers";
import { Letter } from "korvessa-ui/components/shared/quick-skipper/letters/letter";
import type { SkipTo } from "korvessa-ui/components/shared/quick-skipper/letters/letter";
import { toggleEnabled } from "korvessa-ui/components/shared/quick-skipper/toggle-enabled";
import { ALPHABET } from "korvessa-utilities/constants/alphabet";
import type { Sort } from "korvessa-utilities/constants/filter-targets";

type Props = Readonly<{
  attributes?: readonly ListAttribute[] | undefined;
  sortBy?: readonly Sort[] | undefined;
  onQuickSkip?: ((target: SkipTo<string>) => void) | undefined;
  PaginableManager: Readonly<{ scrollToLetter: (target: Readonly<{ letter: string }>) => void }>;
  visible?: boolean;
}>;

/** The letters at the side of a long list. */
function QuickSkipper({ attributes, sortBy, onQuickSkip, PaginableManager }: Props) {
  // Without a sort, or when the first sort is by an attribute that is not a text, no letters are
  // drawn.
  if (!isQuickSkippable(attributes, sortBy)) return null;
  // Letter reports "B"; the owner receives it so, while the list is asked to scroll to "b".
  const skip = (target: SkipTo<string>): void => {
    onQuickSkip?.(target);
    PaginableManager.scrollToLetter({ letter: target.value.toLowerCase() });
  };
  return (
    <ul className="jumper" aria-label="Letters">
      {ALPHABET.split("").map((letter, index) => (
        <Letter key={letter} letter={letter} index={index} onQuickSkip={skip} />
      ))}
    </ul>
  );
}

export default toggleEnabled()(QuickSkipper);
