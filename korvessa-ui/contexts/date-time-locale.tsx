/*
 * Hands the community's two settings for dates and times to the components below.
 */
import type { Community } from "korvessa-ui/contexts/community";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { createContext, useMemo } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

export type DateTimeLocale = Readonly<Partial<Pick<Community, "isUSDateFormat" | "timeFormat">>>;

/** How the community writes dates and times. */
export const DateTimeLocaleProviderContext = createContext<DateTimeLocale | null>(null);

export function DateTimeLocaleProvider({ children }: PropsWithChildren) {
  // Until the community has arrived, both settings are undefined.
  const { isUSDateFormat, timeFormat } = useCommunity() ?? {};
  // The object stays the same while both settings do, so other changes to the community don't
  // redraw the context's readers.
  const locale = useMemo(() => ({ isUSDateFormat, timeFormat }), [isUSDateFormat, timeFormat]);
  return <DateTimeLocaleProviderContext value={locale}>{children}</DateTimeLocaleProviderContext>;
}
