/*
 * Shows stored rich text in a Slate editor and reports each edit in the stored form again. The
 * editor, its plugins and the StoredValue are made on the first render and shared by all that
 * follows: one hook matches them with the value from outside, another follows the focus of the
 * whole frame, and the content hands keys to the plugins. A serializer or plugin that is passed
 * later does not reach them.
 */
import { Unlabelled } from "korvessa-ui/components/forms/labelling";
import type { Labelling } from "korvessa-ui/components/forms/labelling";
import "korvessa-ui/components/shared/editors/editor.css";
import { breakAtHeld } from "korvessa-ui/components/shared/editors/meta/editor/break-block";
import { createRichEditor } from "korvessa-ui/components/shared/editors/meta/editor/create-editor";
import { EditorElement, EditorLeaf } from "korvessa-ui/components/shared/editors/meta/editor/elements";
import { KeepMovedCaret } from "korvessa-ui/components/shared/editors/meta/editor/moved-caret";
import { syncSelection } from "korvessa-ui/components/shared/editors/meta/editor/sync-selection";
import { useUntilRelease } from "korvessa-ui/components/shared/editors/meta/editor/use-until-release";
import { EditorInUse } from "korvessa-ui/components/shared/editors/meta/editor/in-use";
import { leavesWith, noteReleased } from "korvessa-ui/components/shared/editors/meta/editor/leave-with-tab";
import type { EditorControl, EditorPlugin } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { attachmentsPlugin } from "korvessa-ui/components/shared/editors/meta/plugins/attachments/attachments";
import { defaultSettingsPlugin } from "korvessa-ui/components/shared/editors/meta/plugins/default-settings/default-settings";
import type { DefaultSettings } from "korvessa-ui/components/shared/editors/meta/plugins/default-settings/default-settings";
import {
  EditorImagePicker,
  imagePlugin,
} from "korvessa-ui/components/shared/editors/meta/plugins/image/image";
import { endPendingLink } from "korvessa-ui/components/shared/editors/meta/plugins/link/helpers";
import { LinkPopover } from "korvessa-ui/components/shared/editors/meta/plugins/link/link-popover";
import type { Serializer } from "korvessa-ui/components/shared/editors/meta/serializers/build-html-serializer";
import { EDITOR_SERIALIZERS } from "korvessa-ui/components/shared/editors/meta/serializers/serializers";
import type { AttachmentsConfig } from "korvessa-utilities/common/attachments";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import type { StyleValues } from "korvessa-utilities/common/styles";
import { clsx } from "korvessa-vendor/clsx";
import { useId, useImperativeHandle, useLayoutEffect, useRef, useState } from "korvessa-vendor/react";
import type { FocusEvent, KeyboardEvent, Ref } from "korvessa-vendor/react";
import type { Editor } from "korvessa-vendor/slate";
import { Editable, ReactEditor, Slate } from "korvessa-vendor/slate-react";
import { AttachmentStrip } from "./attachment-strip";
import { Echoes } from "./echoes";
import { Placeholder } from "./placeholder";
import { replaceText } from "./replace-text";
import { StoredValue } from "./stored-value";
import { Toolbar } from "./toolbar";

type Report = ((value: string | null) => void) | undefined;

/** The styles of the widget that the text belongs to. */
type Surroundings = Readonly<{
  defaultStyles?: Readonly<{ className?: string; "data-m"?: string }> | undefined;
  globalStyleSetting?: object | undefined;
  inheritedSettings?: StyleValues | undefined;
  styleSetting?: object | undefined;
}>;

export type RichTextProps = Partial<Labelling> &
  Surroundings &
  Readonly<{
    /** The stored text; null for none. */
    value?: string | null | undefined;
    /**
     * Read on the first render only; without one the text is stored as HTML.
     */
    serializer?: Serializer | undefined;
    /**
     * The toolbar draws the present list, but the plugins of these controls are taken on the first
     * render only.
     */
    controls?: readonly EditorControl[] | undefined;
    /** Features without a place in the toolbar. */
    plugins?: readonly EditorPlugin[] | undefined;
    defaultSettings?: DefaultSettings | undefined;
    readOnly?: boolean | undefined;
    showToolbar?: boolean | undefined;
    isPopoverToolbar?: boolean | undefined;
    placeholder?: string | undefined;
    /** Pictures are kept apart from the text, and shown below it. */
    attachmentsConfig?: AttachmentsConfig | undefined;
    /** The text takes little room while nobody writes in it. */
    collapsable?: boolean | undefined;
    className?: string | undefined;
    tabIndex?: number | undefined;
    name?: string | undefined;
    /**
     * Called for edits, not for mere movements of the caret.
     */
    onChange?: Report;
    /**
     * Gets the text as it is when the visit ends, whether or not it was changed.
     */
    onBlur?: Report;
    onFocus?: Report;
    /**
     * Receives the Slate editor itself, not an element of the page.
     */
    rteRef?: Ref<Editor> | undefined;
  }>;

/** The colour behind the text: the widget's own, else that of what it lies on. */
function highlightOf({
  globalStyleSetting,
  inheritedSettings,
  styleSetting,
}: Surroundings): string | undefined {
  // All three settings are needed: if one is missing there is no colour, even when another one
  // names it.
  if (!globalStyleSetting || !inheritedSettings || !styleSetting) return undefined;
  const stylesOf = (setting: object): unknown => memberOf(setting, "styles");
  // The first usable colour wins. With "unset" on the widget, "#eee" inherited and "#fff" in the
  // global styles, the answer is "#eee".
  const layers = [stylesOf(styleSetting), inheritedSettings, stylesOf(globalStyleSetting)];
  return layers
    .map((styles) => textOf(styles, "backgroundColor"))
    .find((color) => color && color !== "unset");
}

const hasPlugin = (plugins: readonly EditorPlugin[], type: string): boolean =>
  plugins.some((plugin) => plugin.type === type);

function createParts({
  serializer = EDITOR_SERIALIZERS.HTML,
  controls = [],
  plugins: further = [],
  attachmentsConfig,
  defaultSettings = {},
}: RichTextProps) {
  // An image entry is enough to bring in the plugins for pictures; the button below the text also
  // needs showImageControl.
  const hasImages = attachmentsConfig?.image !== undefined;
  // The order counts: a key is offered to the plugins from first to last until one takes it, so
  // those of the toolbar come before the further ones.
  const plugins = [
    ...controls.flatMap(({ plugin }) => plugin),
    ...further,
    ...(hasImages ? [imagePlugin, attachmentsPlugin] : []),
    defaultSettingsPlugin(defaultSettings),
  ];
  // Comes after the plugins because it asks the joined list. A table or token plugin counts here
  // whether it came with a control or through the plugins prop.
  const stored = new StoredValue({
    serializer,
    paragraph: defaultSettings.paragraph,
    hasTableControl: hasPlugin(plugins, "table"),
    withTokens: hasPlugin(plugins, "token"),
  });
  return { plugins, stored, editor: createRichEditor(plugins) };
}

type Parts = ReturnType<typeof createParts>;

/** An editor that takes over each new value, and reports what is written in it. */
function useStoredText(props: RichTextProps) {
  const { value, onChange, rteRef } = props;
  // The function runs for the first render only, so the same editor stays in use while the
  // component is mounted.
  const [parts] = useState(() => createParts(props));
  const { stored, editor } = parts;
  const [echoes] = useState(() => new Echoes());
  const [initialValue] = useState(() => stored.read(value));
  // Before the next key can arrive: it would be taken for a part of the text that goes.
  useLayoutEffect(() => {
    // No value, null and an empty string all count as null. If A and then AB were reported and A
    // comes back while AB is shown, it is an echo and the text stays. The check also forgets the
    // reports up to the one that came back, so it must run once for each value. Anything else
    // replaces the text.
    if (!echoes.isEcho(value || null, stored.write(editor.children))) replaceText(editor, stored.read(value));
  }, [value, editor, stored, echoes]);
  useImperativeHandle(rteRef, () => editor, [editor]);
  const report = (): void => {
    // Moving the caret is no edit. replaceText sets the children without an operation, so a text
    // from outside is not reported back as if it had been typed. An empty list of operations ends
    // here too.
    if (editor.operations.every(({ type }) => type === "set_selection")) return;
    const written = stored.write(editor.children);
    // Has to come before onChange: the owner may answer with this very value, and the effect above
    // must know it by then.
    echoes.expect(written);
    onChange?.(written);
  };
  return { ...parts, initialValue, report };
}

/** Follows whether somebody is at work in the editor: in its text, its toolbar, or a panel of it. */
function useVisit({ editor, stored }: Parts, { onFocus, onBlur }: Pick<RichTextProps, "onFocus" | "onBlur">) {
  const [isFocused, setIsFocused] = useState(false);
  const frameRef = useRef<HTMLDivElement>(null);
  const enter = (): void => {
    // Focus events bubble in React, so each move between the text and the toolbar arrives here.
    // Only the first one begins a visit and calls onFocus.
    if (isFocused) return;
    setIsFocused(true);
    onFocus?.(stored.write(editor.children));
  };
  const leave = ({ relatedTarget }: FocusEvent): void => {
    // Node is the browser's own class here, not Slate's. Focus that moves within the frame goes on
    // with the visit; focus that goes nowhere, with a null target, ends it. The attachment strip
    // stands outside the frame, so moving there ends it as well.
    if (relatedTarget instanceof Node && frameRef.current?.contains(relatedTarget)) return;
    setIsFocused(false);
    // Comes before the text is written for onBlur, so that a change made here is in what is
    // reported.
    endPendingLink(editor);
    onBlur?.(stored.write(editor.children));
  };
  // Some browsers give a pressed button no focus, but what is around it: that must be the editor.
  return { isFocused, frame: { ref: frameRef, tabIndex: -1, onFocus: enter, onBlur: leave } };
}

/**
 * The plugins of the props are only the further ones, so they are left out in favour of the joined
 * list in Parts.
 */
type ContentProps = Omit<RichTextProps, "plugins"> & Parts & Readonly<{ isFocused: boolean }>;

/** The text itself, where somebody writes. */
function Content({ plugins, editor, isFocused, ...props }: ContentProps) {
  const { collapsable = false, defaultSettings: { alignment } = {}, placeholder } = props;
  const isOpen = useUntilRelease(isFocused);
  const hintId = useId();
  // Where a plugin takes the Tab key, that key alone does not lead out of the text. The hint is
  // then rendered, and its id added to the description of the field.
  const hasHint = !props.readOnly && plugins.some(({ takesTab }) => takesTab);
  const followKey = (event: KeyboardEvent<HTMLElement>): void => {
    // The plugins work on the editor, whose selection can lag behind the one on the page, so the
    // two are matched before any of them is asked.
    syncSelection(editor);
    // A key that leads out of the text reaches no plugin, and keeps its usual effect in the
    // browser.
    if (leavesWith(event, editor)) return;
    // Stops at the first plugin that answers true; breakAtHeld is asked only when none did.
    const isDone = plugins.some(({ onKeyDown }) => onKeyDown?.(event, editor)) || breakAtHeld(event, editor);
    // Keeps the browser, and Slate's own handling, from acting on the same key a second time.
    if (isDone) event.preventDefault();
  };
  // Is false for a text that does not collapse, which clsx leaves out; it also accepts the nested
  // list.
  const collapses = collapsable && ["m-collapsable", isOpen && "m-collapsable-active"];
  return (
    <div className={clsx("editor-content", collapses)}>
      <KeepMovedCaret>
        <Editable
          id={props.id}
          aria-labelledby={props["aria-labelledby"]}
          aria-describedby={clsx(props["aria-describedby"], hasHint && hintId) || undefined}
          aria-invalid={props["aria-invalid"]}
          aria-multiline
          className={clsx("default-settings-node", alignment && "with-alignment")}
          style={{ textAlign: alignment }}
          tabIndex={props.tabIndex}
          readOnly={props.readOnly}
          renderElement={EditorElement}
          renderLeaf={EditorLeaf}
          onKeyDown={followKey}
          onKeyUp={(event) => noteReleased(event, editor)}
          onDrop={(event) => plugins.some(({ onDrop }) => onDrop?.(event, editor))}
        />
      </KeepMovedCaret>
      {placeholder && !isFocused && (
        <Placeholder onClick={() => ReactEditor.focus(editor)}>{placeholder}</Placeholder>
      )}
      {hasHint && (
        <p id={hintId} className="editor-way-out">
          Escape, then Tab leaves this text
        </p>
      )}
    </div>
  );
}

/** Edits rich text. What it reports is the text in its stored form, and null when there is nothing to be seen. */
export function RichText(props: RichTextProps) {
  const { controls = [], attachmentsConfig, defaultStyles, inheritedSettings } = props;
  // A text that is read only has no toolbar, picture button or link popover, but its attachments
  // are still shown, as a preview.
  const { readOnly = false, showToolbar = true, isPopoverToolbar, className } = props;
  // What remains in parts is spread behind the props into the content, so the joined plugins take
  // the place of those passed in.
  const { initialValue, report, ...parts } = useStoredText(props);
  const { isFocused, frame } = useVisit(parts, props);
  const { plugins, stored, editor } = parts;
  const tools = { inheritedSettings, defaultHighlightColor: highlightOf(props) };
  const state = { "m-focused": isFocused, "m-read-only": readOnly };
  return (
    <Slate editor={editor} initialValue={initialValue} onValueChange={report}>
      <EditorInUse value={isFocused}>
        {/* The field's label names the text, not what works on it. */}
        <Unlabelled>
          <div
            {...frame}
            className={clsx("editor", "rich-text", className, defaultStyles?.className, state)}
            data-m={defaultStyles?.["data-m"]}
          >
            {showToolbar && !readOnly && (
              <Toolbar isPopover={isPopoverToolbar}>
                {controls.map(({ Control }, index) => (
                  <Control key={index} {...tools} />
                ))}
              </Toolbar>
            )}
            <Content {...props} {...parts} isFocused={isFocused} />
            {attachmentsConfig?.image?.showImageControl && !readOnly && (
              <div className="attachments-toolbar">
                <EditorImagePicker />
              </div>
            )}
            {isFocused && !readOnly && hasPlugin(plugins, "link") && <LinkPopover />}
          </div>
          {attachmentsConfig && (
            <AttachmentStrip stored={stored} config={attachmentsConfig} preview={readOnly} />
          )}
        </Unlabelled>
      </EditorInUse>
    </Slate>
  );
}

export default RichText;
