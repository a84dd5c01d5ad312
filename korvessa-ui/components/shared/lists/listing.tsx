/*
 * Renders the element that holds a list's rows and makes it known to the code that pages through
 * them. Without a drop target the caller's ref is attached; with one, the element is registered
 * with the manager and wrapped by the connector.
 */
import type { ElementRef } from "korvessa-ui/composers/paginable/element-refs";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import { useCallback } from "korvessa-vendor/react";
import type { PropsWithChildren, ReactElement, Ref } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Readonly<{
    name?: string | undefined;
    paginableRef?: Ref<HTMLDivElement> | undefined;
    PaginableManager?: Pick<Manager, "buildListRef"> | undefined;
    /** What is dragged can be dropped on the list. */
    connectDropTarget?: ((list: ReactElement) => ReactElement) | undefined;
  }>
>;

/** The element of a list that its pages are scrolled in. */
export function ListListing({ name, paginableRef, PaginableManager, connectDropTarget, children }: Props) {
  // React calls a ref callback again whenever its identity changes, first with null and then with
  // the element. Keeping it for the same name and manager avoids registering the list anew at
  // every render.
  const register = useCallback(
    (element: HTMLDivElement | null) => {
      const ref: ElementRef = { current: element };
      // React passes null when the element goes away, and that is not registered. An empty name is
      // left out of the entry.
      if (element) PaginableManager?.buildListRef({ ...(name && { name }), ref }, { force: true });
    },
    [name, PaginableManager],
  );
  if (!connectDropTarget)
    return (
      <div className="listing" ref={paginableRef}>
        {children}
      </div>
    );
  return connectDropTarget(
    <div className="listing" ref={register}>
      {children}
    </div>,
  );
}
