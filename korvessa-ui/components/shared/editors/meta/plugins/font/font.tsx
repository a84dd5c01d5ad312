/*
 * Three pickers for colour, family and size, which read the font at the selection and write it
 * through `markStrategy`. Each shows the first value it finds, going from the mark on the text
 * over `getScopedFont` to the inherited settings. Only a mark makes a control look active, so a
 * value that comes from further out is shown without being highlighted. The size picker also keeps
 * state of its own, for sizes that are typed instead of chosen.
 */
import { calc } from "korvessa-styles/styles/utils";
import AdvancedColorPicker from "korvessa-ui/components/forms/fields/advanced-color-picker";
import type { ControlProps, EditorControl } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { ToolbarPanel } from "korvessa-ui/components/shared/editors/meta/editor/toolbar-panel";
import { ToolbarSelect } from "korvessa-ui/components/shared/editors/meta/editor/toolbar-select";
import { PARAGRAPH_SIZES_MULTIPLIERS } from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/constants";
import { getSubtype } from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/helpers";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { STYLE_SETTING_FONT_SIZES } from "korvessa-utilities/constants/style-setting-font-sizes";
import { STYLE_SETTING_FONTS_OPTIONS } from "korvessa-utilities/constants/style-setting-fonts";
import { useState } from "korvessa-vendor/react";
import { useSlate } from "korvessa-vendor/slate-react";
import { getMark, getScopedFont, markStrategy } from "./helpers";

const ColorPicker = ({ inheritedSettings, defaultHighlightColor }: ControlProps) => {
  const editor = useSlate();
  const mark = getMark(editor);
  const color = mark?.color ?? getScopedFont(editor)?.color ?? inheritedSettings?.fontColor;
  // Unlike the text colour, the highlight skips `getScopedFont` and the inherited settings:
  // without a mark the default is shown.
  const highlight = mark?.backgroundColor ?? defaultHighlightColor;
  return (
    <ToolbarPanel
      className="font-color-picker"
      label="Colours"
      isActive={Boolean(mark?.color || mark?.backgroundColor)}
      icon={
        <span
          className="editor-color-sample"
          style={{ borderColor: color, background: mark?.backgroundColor }}
        >
          A
        </span>
      }
    >
      <AdvancedColorPicker
        textColor={color}
        highlightColor={highlight}
        onTextColorChange={(next) => markStrategy(editor, { color: next ?? undefined })}
        onHighlightColorChange={(next) => markStrategy(editor, { backgroundColor: next ?? undefined })}
      />
    </ToolbarPanel>
  );
};

/**
 * Quotes are dropped from the visible name only: 'Open Sans' reads Open Sans, while the style
 * keeps the value as it came.
 */
const drawFamily = (text: string, family: string | number) => (
  <span style={{ fontFamily: String(family) }}>{text.replaceAll("'", "")}</span>
);

const FamilyPicker = ({ inheritedSettings }: ControlProps) => {
  const editor = useSlate();
  const fonts = STYLE_SETTING_FONTS_OPTIONS(useCommunity()?.customFonts);
  const mark = getMark(editor);
  // Behind the first font stand those for devices that do not have it.
  const inherited = inheritedSettings?.fontFamily?.split(",")[0];
  return (
    <ToolbarSelect
      className="font-family-picker"
      aria-label="Font"
      placeholder="Font"
      showSearch
      options={fonts.map(({ key, title, children }) => ({
        key,
        title,
        children: children.map((family) => ({ key: family, text: family })),
      }))}
      optionRenderer={drawFamily}
      value={mark?.family ?? getScopedFont(editor)?.family ?? inherited}
      isActive={mark?.family !== undefined}
      onChoose={(_, family) => markStrategy(editor, { family })}
    />
  );
};

/**
 * Sizes are compared as numbers, since as text "9px" would come after "10px". Decimals are cut:
 * "12.5px" counts as 12 and, the sort being stable, stays behind a "12px" that was listed before
 * it.
 */
const sizeOf = (size: string): number => Number.parseInt(size, 10);

const SizePicker = ({ inheritedSettings }: ControlProps) => {
  const editor = useSlate();
  const [typed, setTyped] = useState("");
  /** The last size that was typed stays among the others. */
  const [own, setOwn] = useState<string>();
  const mark = getMark(editor);
  const inherited = inheritedSettings?.fontSize;
  // The set drops a typed size that is in the list already, so that no option key occurs twice.
  const sizes = [...new Set([...STYLE_SETTING_FONT_SIZES, ...(own ? [own] : [])])];
  // While somebody types, the typed size is the only option; otherwise the whole list is shown in
  // order.
  const shown = typed && own ? [own] : sizes.toSorted((a, b) => sizeOf(a) - sizeOf(b));
  // Used only when the size is inherited: a size from a mark or from `getScopedFont` is shown
  // unscaled. No subtype counts as "normal".
  const multiplier = PARAGRAPH_SIZES_MULTIPLIERS[getSubtype(editor) ?? "normal"];
  return (
    <ToolbarSelect
      className="font-size-picker"
      aria-label="Font size"
      placeholder="Size"
      showSearch
      filterOption={false}
      onSearch={(text) => {
        // Typing "018" offers "18px". For "abc" `Number` gives NaN, which is not above 0, so the
        // full list comes back and the last valid size stays in it.
        const isSize = Number(text) > 0;
        setTyped(isSize ? text : "");
        if (isSize) setOwn(`${Number(text)}px`);
      }}
      options={shown.map((size) => ({ key: size, text: size }))}
      value={
        mark?.size ?? getScopedFont(editor)?.size ?? (inherited ? calc(`${inherited} * ${multiplier}`) : null)
      }
      isActive={mark?.size !== undefined}
      onChoose={(_, size) => {
        // Ends the typing, so that the list is whole again; `own` is left alone and remains on
        // offer.
        setTyped("");
        markStrategy(editor, { size });
      }}
    />
  );
};

/**
 * The plugin has nothing but its type: no keys and no change to the editor, so fonts are set from
 * these pickers alone.
 */
export const fontControls: EditorControl = {
  plugin: { type: "font" },
  Control: (props) => (
    <div className="editor-button-group">
      <FamilyPicker {...props} />
      <SizePicker {...props} />
      <ColorPicker {...props} />
    </div>
  ),
};
