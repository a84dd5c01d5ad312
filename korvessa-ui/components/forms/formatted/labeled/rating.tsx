/*
 * Puts a star rating in a form label and translates between two ways of saying "no rating": null
 * or empty text in the form, 0 in the stars.
 */
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";
import { withoutFormNotes } from "korvessa-ui/components/forms/inputs/element";
import type { FormNotes } from "korvessa-ui/components/forms/inputs/element";
import { useLabelling } from "korvessa-ui/components/forms/labelling";
import type { RateProps } from "korvessa-vendor/antd";
import { Suspense } from "korvessa-vendor/react";

/**
 * Loaded by a dynamic import, so drawing may have to wait; the Suspense in Stars has no fallback
 * and shows nothing meanwhile.
 */
const Rate = lazyPart(() => import("korvessa-ui/components/shared/kit/rate"));

type Props = Omit<RateProps, "value" | "onChange"> &
  FormNotes &
  Readonly<{
    /**
     * Both "" and null reach the stars as 0.
     */
    value?: RateProps["value"] | "" | null;
    /**
     * Gets 4 for four stars, and null where the stars report 0.
     */
    onChange?: ((stars: number | null) => void) | undefined;
  }>;

/** Whoever takes their stars back has given none. */
const Stars = ({ value, onChange, ...rest }: Props) => (
  <Suspense>
    <Rate
      {...useLabelling()}
      {...withoutFormNotes(rest)}
      value={value || 0}
      onChange={(stars) => onChange?.(stars || null)}
    />
  </Suspense>
);

/** One to five stars. */
export const Rating = adapter<Props>(({ label, input, className }) => (
  <Label {...label} className={className}>
    <Stars {...input} />
  </Label>
));
