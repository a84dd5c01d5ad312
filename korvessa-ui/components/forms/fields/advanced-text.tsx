/*
 * Wraps the kit's text input, whose code is loaded apart, for use in a form. Until it is there a
 * placeholder with the same class and style is shown; then the input gets the labelling of the
 * form and a fixed choice of the props.
 */
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { Pending } from "korvessa-ui/components/forms/fields/pending";
import { Unlabelled, useLabelling } from "korvessa-ui/components/forms/labelling";
import type { InputProps } from "korvessa-vendor/antd";
import { pick } from "korvessa-vendor/lodash";
import { Suspense } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

const KitInput = lazyPart(() => import("korvessa-ui/components/shared/kit/input"));

/**
 * The type below is made from this list too, so a prop added here is both accepted and handed on.
 */
const PASSED = [
  "autoFocus",
  "className",
  "defaultValue",
  "disabled",
  "onBlur",
  "onChange",
  "onFocus",
  "placeholder",
  "style",
] as const;

export type AdvancedTextProps = Pick<InputProps, (typeof PASSED)[number]> &
  Readonly<{ value?: string | null | undefined; addonBefore?: ReactNode; addonAfter?: ReactNode }>;

/** The component kit's text input, with something before or after it. It reports events, as the kit does. */
export function AdvancedText({ addonBefore, addonAfter, value, ...rest }: AdvancedTextProps) {
  const labelling = useLabelling();
  // Null becomes an empty text, so the input is shown empty and stays controlled; undefined goes
  // through and leaves it to `defaultValue`.
  return (
    <Suspense fallback={<Pending className={rest.className} style={rest.style} />}>
      <KitInput
        {...labelling}
        {...pick(rest, PASSED)}
        value={value === null ? "" : value}
        addonBefore={addonBefore && <Unlabelled>{addonBefore}</Unlabelled>}
        addonAfter={addonAfter && <Unlabelled>{addonAfter}</Unlabelled>}
      />
    </Suspense>
  );
}
