import { Children, Fragment, isValidElement, useContext } from "react";
import type { ComponentProps, ComponentType, ReactNode } from "react";
import * as library from "react-intl";
import type { IntlShape, MessageDescriptor } from "react-intl";
import { IntlConfigContext } from "./provider";
import type { IntlConfig } from "./provider";

type Values = ComponentProps<typeof library.FormattedMessage>["values"];

/** What makes a text a pattern. */
const PATTERN = /['{}<]/;
/** The place of something that a view draws. */
const EMPTY_TAG = /<(\w+)><\/\1>/g;

/**
 * The text of a message that is no pattern, or one with nothing but empty tags in it, which are filled. The library
 * reports what is missing in another language.
 */
function writePlainText(
  { locale, defaultLocale, messages }: IntlConfig,
  message: MessageDescriptor,
  values: Values = {},
): ReactNode {
  const text =
    messages?.[message.id ?? ""] ?? (locale === defaultLocale ? message.defaultMessage : undefined);
  if (typeof text !== "string" || PATTERN.test(text.replaceAll(EMPTY_TAG, ""))) return undefined;
  // Every other part is the name of a tag.
  const isTag = (index: number): boolean => index % 2 === 1;
  const parts = text.split(EMPTY_TAG).map((part, index) => {
    const fill = isTag(index) ? values[part] : undefined;
    return typeof fill === "function" ? fill([]) : part;
  });
  if (parts.length === 1) return text;
  const isFilled = parts.every((part, index) => !isTag(index) || isValidElement(part));
  return isFilled ? Children.toArray(parts.filter((part) => part !== "")) : undefined;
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
    formatMessage: (message: MessageDescriptor, values?: Values, ...rest: []) =>
      writePlainText(config, message, values) ?? whole().formatMessage(message, values, ...rest),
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
/** A number as all pages write it: "1,003". */
export const FormattedNumber = ({ value }: Readonly<{ value: number }>) => useIntl().formatNumber(value);
export const FormattedList = provided(library.FormattedList);
export const FormattedPlural = provided(library.FormattedPlural);
export const FormattedRelativeTime = provided(library.FormattedRelativeTime);

export { createIntl, defineMessage, defineMessages } from "react-intl";
export type { IntlShape, MessageDescriptor } from "react-intl";
export { IntlProvider } from "./provider";
export { selectUnit } from "./select-unit";
export type { RelativeTimeUnit } from "./select-unit";
