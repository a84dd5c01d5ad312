import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { getDisplayName } from "korvessa-vendor/composers";
import { isEmpty, isEqual, omitBy } from "korvessa-vendor/lodash";
import { useEffect, useRef } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type Values = Readonly<Record<string, unknown>>;
type Initialized = Readonly<{ initialize: FormProps["initialize"] }>;

/** Functions and dates are made anew with every drawing, and say nothing of a change. */
const compared = (values: Values | undefined): Values =>
  omitBy(values ?? {}, (value) => typeof value === "function" || value instanceof Date);

/**
 * Fills a form with values that are made of its properties, now and whenever these change. What somebody has typed
 * stays.
 */
export const formInitialize =
  <Needed extends object>(mapPropsToValues: (props: Needed) => Values | undefined) =>
  <Props extends Needed & Initialized>(View: ComponentType<Props>): ComponentType<Props> => {
    const FormInitialize = (props: Props) => {
      const { initialize } = props;
      const values = mapPropsToValues(props);
      const filledRef = useRef<Values>(undefined);
      useEffect(() => {
        const next = compared(values);
        if (filledRef.current && isEqual(filledRef.current, next)) return;
        filledRef.current = next;
        if (values && !isEmpty(values)) initialize(values, true);
      });
      return <View {...props} />;
    };
    FormInitialize.displayName = `formInitialize(${getDisplayName(View)})`;
    return FormInitialize;
  };

export default formInitialize;
