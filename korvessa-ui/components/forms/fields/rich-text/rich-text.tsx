import { Pending } from "korvessa-ui/components/forms/fields/pending";
import type { FormNotes } from "korvessa-ui/components/forms/inputs/element";
import { useLabelling } from "korvessa-ui/components/forms/labelling";
import type { RichTextWithControlsProps } from "korvessa-ui/components/shared/editors/rich-text/rich-text-with-controls";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { Suspense } from "korvessa-vendor/react";

const Editor = lazyPart(
  () => import("korvessa-ui/components/shared/editors/rich-text/rich-text-with-controls"),
);

/** As high as an editor without a text: what stands below it does not move when its code is there. */
const EMPTY = { minHeight: 180 };

type Report = (value: string | null) => void;

export type RichTextFieldProps = FormNotes &
  Omit<RichTextWithControlsProps, "onChange" | "onBlur"> &
  Readonly<{
    onChange?: Report | undefined;
    onBlur?: ((value?: string | null) => void) | undefined;
    /** Sets a field of the form by its name. */
    autofill?: ((name: string, value: string | null) => void) | undefined;
  }>;

/** Rich text in its stored form, and null when there is nothing to be seen. The editor's code comes with the first one. */
function RichText({ name = "", onChange, onBlur, autofill, ...rest }: RichTextFieldProps) {
  const labelling = useLabelling();
  const report: Report = (value) => {
    onChange?.(value);
    autofill?.(name, value);
  };
  return (
    <Suspense fallback={<Pending style={EMPTY} />}>
      <Editor
        {...labelling}
        {...rest}
        name={name}
        onChange={report}
        onBlur={(value) => {
          onBlur?.(value);
        }}
      />
    </Suspense>
  );
}

export default RichText;
