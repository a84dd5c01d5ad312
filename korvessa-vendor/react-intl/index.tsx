import { Fragment, useContext } from "react";
import type { ComponentType } from "react";
import * as library from "react-intl";
import type { IntlShape, MessageDescriptor } from "react-intl";
import { IntlConfigContext } from "./provider";
import type { IntlConfig } from "./provider";

/** What makes a text a pattern. */
const PATTERN = /['{}<]/;

/** The text of a message that is no pattern. The library reports what is missing in another language. */
function findPlainText({ locale, defaultLocale, messages }: IntlConfig, message: MessageDescriptor) {
  const text =
    messages?.[message.id ?? ""] ?? (locale === defaultLocale ? message.defaultMessage : undefined);
  return typeof text === "string" && !PATTERN.test(text) ? text : undefined;
}

const isWrittenAsItIs = ({ locale }: IntlConfig, value: unknown, options?: object): value is number =>
  locale.startsWith("en") && !options && Number.isInteger(value) && Math.abs(Number(value)) < 1000;

/**
 * The library's functions, made with the first use of one that needs them. A browser takes a phone's tenth of a second
 * until it knows its first language, and what a page shows first are plain texts and small numbers.
 */
function formattersOf(config: IntlConfig): IntlShape {
  let made: IntlShape | undefined;
  const whole = (): IntlShape => (made ??= library.createIntl(config));
  const own = {
    textComponent: Fragment,
    formatMessage: (message: MessageDescriptor, ...rest: []) =>
      findPlainText(config, message) ?? whole().formatMessage(message, ...rest),
    formatNumber: (...number: Parameters<IntlShape["formatNumber"]>) =>
      isWrittenAsItIs(config, ...number) ? String(number[0]) : whole().formatNumber(...number),
  };
  return new Proxy<IntlShape>(Object.create(null), {
    get: (_none, name) => Reflect.get(name in own ? own : whole(), name),
  });
}

const formatters = new WeakMap<IntlConfig, IntlShape>();

/** The functions that write messages, numbers and dates as the provider above says. */
export function useIntl(): IntlShape {
  const config = useContext(IntlConfigContext);
  if (!config) throw new Error("A text is shown outside of the IntlProvider");
  const present = formatters.get(config);
  if (present) return present;
  const intl = formattersOf(config);
  formatters.set(config, intl);
  return intl;
}

/** The library's components look for the functions in a context of its own. */
const provided = <Props extends object>(View: ComponentType<Props>): ComponentType<Props> =>
  function Provided(props) {
    return (
      <library.RawIntlProvider value={useIntl()}>
        <View {...props} />
      </library.RawIntlProvider>
    );
  };

export const FormattedMessage = provided(library.FormattedMessage);
export const FormattedDate = provided(library.FormattedDate);
export const FormattedTime = provided(library.FormattedTime);
export const FormattedNumber = provided(library.FormattedNumber);
export const FormattedList = provided(library.FormattedList);
export const FormattedPlural = provided(library.FormattedPlural);
export const FormattedRelativeTime = provided(library.FormattedRelativeTime);

export { createIntl, defineMessage, defineMessages } from "react-intl";
export type { IntlShape, MessageDescriptor } from "react-intl";
export { IntlProvider } from "./provider";
export { selectUnit } from "./select-unit";
export type { RelativeTimeUnit } from "./select-unit";
