/*
 * Hands the community's look down to the kit components inside it. The style context becomes a
 * look, and the dresser turns that into a theme; until both are there the children are drawn with
 * the plain theme.
 */
import { lookOf } from "korvessa-styles/styles/look";
import type { StyleContext } from "korvessa-utilities/common/styles";
import { DesignTokenContext, findDresser, onDresser, PLAIN_THEME } from "korvessa-vendor/antd/theme";
import type { KitLook } from "korvessa-vendor/antd/theme";
import { useEffect, useMemo, useSyncExternalStore } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

/**
 * The unit is dropped, so "14px" gives 14. Text without a leading number gives NaN and thus the
 * fallback, as does 0.
 */
const pixels = (length: string, otherwise: number): number => Number.parseFloat(length) || otherwise;

function kitLookOf(context: StyleContext): KitLook {
  const look = lookOf(context);
  return {
    ...look,
    fontSize: pixels(look.fontSize, 14),
    radius: pixels(look.radius, 0),
    controlHeight: context.isMobile ? 44 : 40,
  };
}

type Props = PropsWithChildren<Readonly<{ styleSettingsByType?: StyleContext | undefined }>>;

/** Has the component kit look as the community does, by the style context of the whole community. */
export function KitTheme({ styleSettingsByType: context, children }: Props) {
  const dresser = useSyncExternalStore(onDresser, findDresser);
  // Compared by identity: a new context object means a new look, a new theme and notices dressed
  // again.
  const look = useMemo(() => context && kitLookOf(context), [context]);
  const theme = useMemo(() => look && dresser?.themeOf(look), [look, dresser]);
  useEffect(() => {
    if (look) dresser?.dressNotices(look);
  }, [look, dresser]);
  return <DesignTokenContext value={theme ?? PLAIN_THEME}>{children}</DesignTokenContext>;
}
