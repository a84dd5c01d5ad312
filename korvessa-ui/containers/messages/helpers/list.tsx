import { useDeviceData } from "korvessa-ui/hooks/use-device-data";
import type { ListElement } from "korvessa-ui/composers/paginable/scroller";
import { useLayoutEffect } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

export type ListProps = PropsWithChildren<
  Readonly<{
    className?: string | undefined;
    /** Tells the list what is scrolled. */
    paginableRef?: ((element: ListElement | null) => void) | undefined;
  }>
>;

/** The element in which messages are scrolled by pages. On phones the whole page is. */
export function List({ className = "list", paginableRef, children }: ListProps) {
  const { isDesktop, isMobile } = useDeviceData({ name: "messagesList" });
  // The list looks for what is scrolled as soon as it has been drawn, and perhaps is not drawn again.
  useLayoutEffect(() => {
    if (!isMobile || !paginableRef) return undefined;
    paginableRef(window);
    return () => paginableRef(null);
  }, [isMobile, paginableRef]);
  return (
    <div className={className} ref={isDesktop ? paginableRef : undefined}>
      {children}
    </div>
  );
}
