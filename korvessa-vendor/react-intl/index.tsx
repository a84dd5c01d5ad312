import { useContext } from "react";
import type { ComponentType } from "react";
import * as library from "react-intl";
import type { IntlShape } from "react-intl";
import { IntlConfigContext } from "./provider";
import type { IntlConfig } from "./provider";

const formatters = new WeakMap<IntlConfig, IntlShape>();

/** The functions that write messages, numbers and dates as the provider above says. */
export function useIntl(): IntlShape {
  const config = useContext(IntlConfigContext);
  if (!config) throw new Error("A text is shown outside of the IntlProvider");
  const present = formatters.get(config);
  if (present) return present;
  const intl = library.createIntl(config);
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
