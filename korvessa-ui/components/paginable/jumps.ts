import type { CommonManager } from "korvessa-ui/composers/paginable/manager";
import { COMPONENT_TYPES } from "korvessa-ui/composers/paginable/constants";
import { roomAbove, Scroller } from "korvessa-ui/composers/paginable/scroller";
import { minBy, sumBy } from "korvessa-vendor/lodash";

type Element = Readonly<{ type: string; name: string }>;

/** A list that is loading, or on its way to a page, is not there yet. */
export const isOnItsWay = ({
  isLoading,
  skipTo,
}: Readonly<{ isLoading?: boolean | undefined; skipTo?: unknown }>): boolean =>
  Boolean(isLoading) || skipTo != null;

const find = (manager: Pick<CommonManager, "getRef">, element: Element): globalThis.Element | undefined => {
  const found = manager.getRef(element)?.current;
  return found instanceof Element && found.isConnected ? found : undefined;
};

/** The names of the headings of a type that are on the page. */
export const namesOf = (manager: CommonManager, type: string): string[] =>
  Object.keys(manager.getRefs()[type] ?? {}).filter((name) => find(manager, { type, name }));

/** The heading that lies nearest to what is looked for, by the numbers that both stand for. */
export const nearestName = (
  names: readonly string[],
  wanted: number,
  toNumber: (name: string) => number,
): string | undefined => minBy([...names], (name) => Math.abs(toNumber(name) - wanted));

/**
 * Scrolls to a group, so that its headings of these types, the innermost first, stand over it. Answers whether it is
 * there.
 */
export function scrollToGroup(
  manager: Pick<CommonManager, "getRef" | "scrollFromTopList">,
  name: string,
  headingTypes: readonly string[],
): boolean {
  const list = manager.getRef({ type: COMPONENT_TYPES.LIST })?.current;
  const group = find(manager, { type: COMPONENT_TYPES.GROUP, name });
  if (!list || !group) return false;
  const headings = headingTypes.flatMap((type) => find(manager, { type, name }) ?? []);
  const height = sumBy(headings, (heading) => heading.getBoundingClientRect().height);
  const outermost = headings.at(-1);
  const covered = height + (outermost ? roomAbove(outermost) : 0);
  return manager.scrollFromTopList(Math.max(0, new Scroller(list).offsetOf(group) - covered));
}
