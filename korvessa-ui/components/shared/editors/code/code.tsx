import type { Rule } from "korvessa-styles/sheets/definition";
import type { Labelling } from "korvessa-ui/components/forms/labelling";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withJssStyles } from "korvessa-ui/composers/with-jss-styles";
import { useGiven } from "korvessa-ui/hooks/use-given";
import Prism from "korvessa-vendor/prismjs";
import type { CSSProperties, KeyboardEvent } from "korvessa-vendor/react";

type Props = Partial<Labelling> &
  Readonly<{
    value?: string | null | undefined;
    /** The language whose words are coloured. */
    syntax?: string | undefined;
    onChange?: ((text: string) => void) | undefined;
    onBlur?: ((text: string) => void) | undefined;
    onFocus?: ((text: string) => void) | undefined;
  }>;

/** The coloured text and the one that is typed lie on each other, letter by letter. */
const LAYER: CSSProperties = {
  gridArea: "1 / 1",
  boxSizing: "border-box",
  width: "100%",
  minHeight: 120,
  margin: 0,
  padding: "0.5em 0.75em",
  border: "1px solid transparent",
  font: "13px/1.5 monospace",
  letterSpacing: 0,
  tabSize: 2,
  whiteSpace: "pre-wrap",
  overflowWrap: "anywhere",
};

const TYPED: CSSProperties = {
  ...LAYER,
  resize: "none",
  overflow: "hidden",
  borderColor: "currentcolor",
  background: "transparent",
  WebkitTextFillColor: "transparent",
};

/** A hue that can be read on light and on dark grounds. */
const tint = (hue: string): Rule => ({ color: `color-mix(in srgb, currentcolor 45%, ${hue})` });

const styles = {
  editor: {
    display: "grid",
    "& .token.comment": { opacity: 0.6 },
    "& .token.tag, & .token.selector, & .token.keyword": tint("#c2185b"),
    "& .token.attr-name, & .token.property, & .token.function": tint("#1976d2"),
    "& .token.attr-value, & .token.string, & .token.number": tint("#388e3c"),
  },
};

/** A new line begins below the first letter of the one before it. Typed this way, the browser can take it back. */
function keepIndentation(event: KeyboardEvent<HTMLTextAreaElement>): void {
  const { value, selectionStart } = event.currentTarget;
  if (event.key !== "Enter" || event.nativeEvent.isComposing) return;
  const line = value.slice(value.lastIndexOf("\n", selectionStart - 1) + 1, selectionStart);
  const indentation = /^[ \t]+/.exec(line)?.[0];
  if (indentation && document.execCommand("insertText", false, `\n${indentation}`)) event.preventDefault();
}

/** Writes code as plain text. */
const CodeEditor = withJssStyles({ name: "CodeEditor", styles })(function CodeEditor({
  value,
  syntax = "html",
  onChange,
  onBlur,
  onFocus,
  styleName,
  id,
  "aria-labelledby": labelledBy,
  "aria-describedby": describedBy,
  "aria-invalid": isInvalid,
}: Props & Readonly<{ styleName: StyleName }>) {
  const [text, setText] = useGiven(value ?? "");
  const grammar = Prism.languages[syntax];
  // The last line is only as high as its text.
  const shown = `${text}\n`;
  return (
    <div {...styleName("editor", "code-editor")}>
      {grammar ? (
        <pre
          aria-hidden
          style={LAYER}
          dangerouslySetInnerHTML={{ __html: Prism.highlight(shown, grammar, syntax) }}
        />
      ) : (
        <pre aria-hidden style={LAYER}>
          {shown}
        </pre>
      )}
      <textarea
        id={id}
        aria-labelledby={labelledBy}
        aria-describedby={describedBy}
        aria-invalid={isInvalid}
        style={TYPED}
        spellCheck={false}
        autoCapitalize="off"
        value={text}
        onKeyDown={keepIndentation}
        onChange={({ currentTarget }) => {
          setText(currentTarget.value);
          onChange?.(currentTarget.value);
        }}
        onBlur={() => onBlur?.(text)}
        onFocus={() => onFocus?.(text)}
      />
    </div>
  );
});

export default CodeEditor;
