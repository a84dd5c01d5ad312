import { createContext, useMemo } from "react";
import type { PropsWithChildren } from "react";
import type { createIntl } from "react-intl";

export type IntlConfig = Parameters<typeof createIntl>[0];

/** What the views below write their texts by. */
export const IntlConfigContext = createContext<IntlConfig | null>(null);

/**
 * Gives the views below their language and texts. It holds them only: what reads message patterns weighs 16 KB and
 * comes with the first view that shows a message.
 */
export function IntlProvider({
  locale,
  defaultLocale = "en",
  messages,
  onError,
  children,
}: PropsWithChildren<Pick<IntlConfig, "locale" | "defaultLocale" | "messages" | "onError">>) {
  const config = useMemo(
    () => ({ locale, defaultLocale, ...(messages && { messages }), ...(onError && { onError }) }),
    [locale, defaultLocale, messages, onError],
  );
  return <IntlConfigContext value={config}>{children}</IntlConfigContext>;
}
