/*
 * Gives a list the state of its letter bar: the attributes and the sorting go through
 * isQuickSkippable, and its answer becomes the enabled flag of useJumper.
 */
import type { ListAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import { isQuickSkippable } from "korvessa-ui/components/shared/quick-skipper/letters/helpers";
import { useJumper } from "korvessa-ui/components/shared/quick-skipper/use-jumper";
import { adds } from "korvessa-ui/util/compose/composer";
import type { Sort } from "korvessa-utilities/constants/filter-targets";

/**
 * Both may be undefined; the helper then takes an empty list, and the answer is no.
 */
type Needed = Readonly<{
  profileAttributes?: readonly ListAttribute[] | undefined;
  sortBy?: readonly Sort[] | undefined;
}>;

/** Tells a list whether letters lead through it. */
const quickSkipperAware = () =>
  adds("lettersQuickSkipperAware", ({ profileAttributes, sortBy }: Needed) =>
    useJumper(isQuickSkippable(profileAttributes, sortBy)),
  );

export default quickSkipperAware;
