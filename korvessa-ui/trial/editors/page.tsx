/*
 * Draws a single editor, chosen and filled by the parameters of the page's address, and prints
 * what it reports as text below it. The parameters are read once while the module loads; they
 * settle the theme, the style context and the editor's properties before anything is drawn. After
 * that, `Page` holds the value: a report goes into its state and from there back to the editor and
 * into the printed text. Two buttons change the state from outside, one with another value and one
 * with a mere redraw.
 */
import store from "imports/ui/store";
import "korvessa-styles/base/index.css";
import { wrapper } from "korvessa-styles/styles/global/styles";
import { styleContextFor } from "korvessa-styles/styles/testing";
import { EDITOR_SERIALIZERS } from "korvessa-ui/components/shared/editors/meta/serializers/serializers";
import { CONTROL_SETS } from "korvessa-ui/components/shared/editors/rich-text/controls";
import { RichText } from "korvessa-ui/components/shared/editors/rich-text/rich-text";
import type { RichTextProps } from "korvessa-ui/components/shared/editors/rich-text/rich-text";
import { TextEditor } from "korvessa-ui/components/shared/editors/text-editor/text-editor";
import { dressKit } from "korvessa-ui/components/shared/kit/dress-kit";
import { getCssStyles } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import { THEMES } from "korvessa-utilities/constants/themes";
import "korvessa-vendor/fontawesome-free/index.css";
import "korvessa-vendor/fonts/index.css";
import { useState } from "korvessa-vendor/react";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { Provider } from "korvessa-vendor/react-redux";

/** One editor: `?editor=mail&theme=BLUE_ROCK`. Its first value is taken from `value`, and what it reports stands below. */
const search = new URLSearchParams(location.search);
/**
 * The parameter is looked up among the known names, so a missing or unknown theme falls back to
 * this one.
 */
const theme = Object.values(THEMES).find((name) => name === search.get("theme")) ?? "GREENCON";
/**
 * The width is read once; a window that is resized later keeps the context it began with.
 */
const context = styleContextFor(undefined, { theme, isMobile: innerWidth < 600 });
getCssStyles({ jssStyles: wrapper(context), stylesId: "page", stylesVersion: 1 });

/**
 * The keys are the names that the `editor` parameter can have. Rich editors differ only in these
 * properties, so a new variant needs just an entry here. `aligned` gets its alignment as a default
 * setting, whereas `text` gets one as an inherited setting.
 */
const EDITORS: Readonly<Record<string, RichTextProps>> = {
  text: { controls: CONTROL_SETS.text, inheritedSettings: { ...context.settings, alignment: "left" } },
  mail: { controls: CONTROL_SETS.mail, serializer: EDITOR_SERIALIZERS.MJML },
  table: { controls: CONTROL_SETS.table },
  message: {
    controls: CONTROL_SETS.textWithoutImages,
    attachmentsConfig: { image: { showImageControl: true } },
  },
  aligned: { controls: CONTROL_SETS.text, defaultSettings: { alignment: "right" } },
  popover: { controls: CONTROL_SETS.textWithoutImages, isPopoverToolbar: true, collapsable: true },
};

/**
 * Without a name the `text` editor is drawn. A name that has no entry, such as "plain", leaves
 * `editor` undefined, and `Page` then draws the `TextEditor`.
 */
const name = search.get("editor") ?? "text";
const editor = EDITORS[name];

function Page() {
  // Null when the address has no value at all, and an empty string when it has an empty one.
  const [value, setValue] = useState<string | null>(search.get("value"));
  // Counts only what the editor reports. The button for another text calls `setValue` directly and
  // leaves the count alone, so 0 means that the editor never reported a change.
  const [changes, setChanges] = useState(0);
  // The number is shown nowhere; raising it makes React draw the page again with the same value.
  const [drawings, setDrawings] = useState(1);
  const change = (next: string | null): void => {
    setValue(next);
    // Counts from the previous state, so that several reports before the next drawing are all
    // counted.
    setChanges((count) => count + 1);
  };
  // Both kinds of editor get the same value, handler and label, so tests can treat them alike.
  const common = { value, onChange: change, placeholder: "Write something", "aria-labelledby": "title" };
  return (
    <main style={{ maxWidth: 860, margin: "0 auto", padding: 16 }}>
      <h3 id="title">About you</h3>
      {editor ? <RichText {...common} {...editor} id="editor" /> : <TextEditor {...common} id="editor" />}
      <p>
        <button
          id="replace"
          type="button"
          className="button m-small"
          onClick={() => setValue("Another text")}
        >
          Another text
        </button>{" "}
        <button
          id="redraw"
          type="button"
          className="button m-small"
          onClick={() => setDrawings(drawings + 1)}
        >
          Draw again
        </button>
      </p>
      <pre id="value" data-changes={changes} style={{ whiteSpace: "pre-wrap", overflowWrap: "anywhere" }}>
        {value}
      </pre>
    </main>
  );
}

// Comes before the first drawing and uses the same context as the styles above.
dressKit(context);
createRoot(document.body.appendChild(document.createElement("div"))).render(
  <Provider store={store}>
    <Page />
  </Provider>,
);
