import "korvessa-ui/i18n/texts";
import { useTerms } from "korvessa-ui/i18n/use-terms";
import type { Term } from "korvessa-ui/i18n/use-terms";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { isSupervisor } from "korvessa-utilities/lib/supervisor/is-supervisor";
import { useMemo } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";
import { IntlProvider } from "korvessa-vendor/react-intl/provider";

type Wording = Readonly<Pick<Term, "key" | "term" | "customTerm" | "communityId">>;

/** The first wording of each message. The community's own goes before, except where administrators work. */
export function toMessages(terms: readonly Wording[]): Record<string, string> {
  const defaults = new Map<string, string | null | undefined>();
  const custom = new Map<string, string | null | undefined>();
  for (const { key, term, customTerm, communityId } of terms) {
    const [wordings, wording] = communityId ? [custom, customTerm] : [defaults, term];
    if (key && !wordings.has(key)) wordings.set(key, wording);
  }
  const isCustom = !isAdmin && !isSupervisor;
  const messages: Record<string, string> = {};
  for (const key of new Set([...defaults.keys(), ...custom.keys()])) {
    const wording = (isCustom && custom.get(key)) || defaults.get(key);
    if (wording) messages[key] = wording;
  }
  return messages;
}

/** Gives the views below the texts of the interface. A text that has no wording is the one that its view names. */
export function CustomIntlProvider({ children }: PropsWithChildren) {
  const { terms } = useTerms();
  const messages = useMemo(() => toMessages(terms), [terms]);
  return (
    <IntlProvider locale="en" defaultLocale="en" messages={messages}>
      {children}
    </IntlProvider>
  );
}
