import { Delayed } from "korvessa-ui/components/shared/delayed";
import { Suspense, useRef } from "korvessa-vendor/react";
import type { ReactNode, RefObject } from "korvessa-vendor/react";

type GroupWrapRef = RefObject<HTMLDivElement | null>;

type Props = Readonly<{
  /** What the page is called, for those who come to it by ear. */
  name?: string | undefined;
  children: (given: Readonly<{ groupWrapRef: GroupWrapRef }>) => ReactNode;
}>;

/** The element around a page's own content; what is inside may ask for it. */
export function GroupWrap({ name, children }: Props) {
  const groupWrapRef: GroupWrapRef = useRef(null);
  return (
    <Suspense fallback={<Delayed />}>
      <div className="group-wrap" role="main" aria-label={name} ref={groupWrapRef} tabIndex={-1}>
        {children({ groupWrapRef })}
      </div>
    </Suspense>
  );
}
