import type { PropsWithChildren, Ref } from "korvessa-vendor/react";

type Props = PropsWithChildren<Readonly<{ paginableRef?: Ref<HTMLDivElement> | undefined }>>;

/** The part of a list's section that scrolls. */
export const ListWrapper = ({ paginableRef, children }: Props) => (
  <div className="listing-wrapper" ref={paginableRef}>
    <div className="listing-inner">{children}</div>
  </div>
);
