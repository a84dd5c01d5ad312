import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";
import { withoutFormNotes } from "korvessa-ui/components/forms/inputs/element";
import type { FormNotes } from "korvessa-ui/components/forms/inputs/element";
import { useLabelling } from "korvessa-ui/components/forms/labelling";
import type { RateProps } from "korvessa-vendor/antd";
import { Suspense } from "korvessa-vendor/react";

const Rate = lazyPart(() => import("korvessa-ui/components/shared/kit/rate"));

type Props = Omit<RateProps, "value"> & FormNotes & Readonly<{ value?: RateProps["value"] | "" | null }>;

const Stars = ({ value, ...rest }: Props) => (
  <Suspense>
    <Rate {...useLabelling()} {...withoutFormNotes(rest)} value={value || 0} />
  </Suspense>
);

/** One to five stars. */
export const Rating = adapter<Props>(({ label, input, className }) => (
  <Label {...label} className={className}>
    <Stars {...input} />
  </Label>
));
