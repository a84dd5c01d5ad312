import { useDraft } from "imports/ui/first-screens/use-draft";
import { useId } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

type Props = Readonly<{
  label: string;
  name: string;
  hint?: string;
  /** The name under which the text is kept while it is being typed. Passwords have none. */
  draft?: string;
  initial?: string | undefined;
}> &
  Pick<
    ComponentProps<"input">,
    "type" | "required" | "autoComplete" | "minLength" | "maxLength" | "autoFocus"
  >;

function DraftInput({
  draft,
  initial,
  ...input
}: ComponentProps<"input"> & { draft: string; initial?: string }) {
  const [text, setText] = useDraft(draft, initial);
  return <input {...input} value={text} onChange={({ target }) => setText(target.value)} />;
}

/** A line to type in, with its label above and its hint below. */
export function Field({ label, hint, draft, initial, ...input }: Props) {
  const id = useId();
  const described = { id, ...(hint && { "aria-describedby": `${id}hint` }) };
  return (
    <div className="field">
      <label htmlFor={id}>{label}</label>
      {draft ? (
        <DraftInput {...input} {...described} draft={draft} {...(initial && { initial })} />
      ) : (
        <input {...input} {...described} defaultValue={initial} />
      )}
      {hint && <small id={`${id}hint`}>{hint}</small>}
    </div>
  );
}
