import { measure, useSizesEffect } from "korvessa-ui/hooks/use-sizes-effect";
import type { MeasuredSizes, Size } from "korvessa-ui/hooks/use-sizes-effect";
import { createContext, useMemo, useState } from "korvessa-vendor/react";
import type { PropsWithChildren, Ref } from "korvessa-vendor/react";

/** Elements by which others are laid out. */
export const HEADER_SIZE = "header-size";
export const ADMIN_PREVIEW_SIZE = "admin-preview-size";
export const ADMIN_BAR_SIZE = "admin-bar-size";

export type Sizes = Readonly<{
  /** What an element takes as its `ref` to be measured under the id. */
  getSizeRefById: (id: string) => Ref<HTMLElement>;
  getSizeById: (id: string) => Partial<Size>;
  /** 0 for an element that is not there. */
  getWidthSizeById: (id: string) => number;
  getHeightSizeById: (id: string) => number;
}>;

export const SizesContext = createContext<Partial<Sizes>>({});

/** Measures the elements below that register themselves, and tells everybody below their sizes. */
export function SizesContextProvider({ children }: PropsWithChildren) {
  const [state, setState] = useState<MeasuredSizes>({ sizeRefs: {}, sizes: {} });
  useSizesEffect(state, setState);
  const value = useMemo<Sizes>(() => {
    const getSizeById = (id: string): Partial<Size> => state.sizes[id] ?? {};
    const register = (id: string) => (element: HTMLElement | null) => {
      // The element is not laid out yet, and React is still drawing.
      if (element)
        setTimeout(() =>
          setState(({ sizeRefs, sizes }) => ({
            sizeRefs: { ...sizeRefs, [id]: { current: element } },
            sizes: { ...sizes, [id]: measure(element) },
          })),
        );
    };
    return {
      getSizeRefById: (id) => state.sizeRefs[id] ?? register(id),
      getSizeById,
      getWidthSizeById: (id) => getSizeById(id).width ?? 0,
      getHeightSizeById: (id) => getSizeById(id).height ?? 0,
    };
  }, [state]);
  return <SizesContext value={value}>{children}</SizesContext>;
}
