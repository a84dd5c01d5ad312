/*
 * Shares the window's size, the kind of device and the administrator's flag through one context,
 * filled from hooks and from `withIsAdmin`.
 */
import { withIsAdmin } from "korvessa-ui/composers/with-is-admin";
import { useDeviceData } from "korvessa-ui/hooks/use-device-data";
import type { Size } from "korvessa-ui/hooks/use-sizes-effect";
import { useViewport } from "korvessa-ui/hooks/use-viewport";
import type { ViewportOptions } from "korvessa-ui/hooks/use-viewport";
import { createContext, useMemo } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

export type Viewport = Readonly<{
  isKorvessaAdmin: boolean;
  isDesktop: boolean;
  viewport: Size;
  getWidthViewport: () => number;
  getHeightViewport: () => number;
}>;

/**
 * Without a provider each field is undefined, the two getters included, so readers have to allow
 * for that.
 */
export const ViewportContext = createContext<Partial<Viewport>>({});

type Props = PropsWithChildren<Readonly<{ config?: ViewportOptions; isKorvessaAdmin: boolean }>>;

/** Tells everybody below how large the window is. */
export const ViewportContextProvider = withIsAdmin(({ config, isKorvessaAdmin, children }: Props) => {
  const { isDesktop } = useDeviceData();
  const viewport = useViewport(config);
  // A new value is made when one of its three sources changes. The getters close over `viewport`:
  // one kept from an earlier value goes on giving the old size.
  const value = useMemo<Viewport>(
    () => ({
      isKorvessaAdmin,
      isDesktop,
      viewport,
      getWidthViewport: () => viewport.width,
      getHeightViewport: () => viewport.height,
    }),
    [isKorvessaAdmin, isDesktop, viewport],
  );
  return <ViewportContext value={value}>{children}</ViewportContext>;
});
