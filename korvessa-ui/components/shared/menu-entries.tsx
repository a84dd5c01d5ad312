/*
 * Wraps the clicks of a menu's children so that the menu learns when one is chosen.
 */
import { Children, cloneElement, Fragment, isValidElement } from "korvessa-vendor/react";
import type { MouseEvent, PropsWithChildren, ReactElement, ReactNode } from "korvessa-vendor/react";

type EntryProps = PropsWithChildren<Readonly<{ onClick?: ((event: MouseEvent) => unknown) | undefined }>>;

const isEntry = (child: ReactNode): child is ReactElement<EntryProps> => isValidElement<EntryProps>(child);

/** The elements among the children, in fragments too. Each keeps its own click, and `onChoice` follows. */
export function toEntries(children: ReactNode, onChoice: () => void): ReactElement[] {
  // `toArray` gives the elements keys and leaves out null and booleans; the filter then drops
  // plain text and numbers.
  return Children.toArray(children)
    .filter(isEntry)
    .flatMap((child) => {
      if (child.type === Fragment) {
        const inner = toEntries(child.props.children, onChoice);
        // A fragment without elements is dropped, so the caller can tell an empty menu by its
        // length.
        return inner.length > 0 ? [<Fragment key={child.key}>{inner}</Fragment>] : [];
      }
      const click = (event: MouseEvent): void => {
        child.props.onClick?.(event);
        onChoice();
      };
      return [cloneElement(child, { onClick: click })];
    });
}
