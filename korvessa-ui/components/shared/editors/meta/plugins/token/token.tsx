/*
 * Ties the token helpers into the editor and offers a picker for tokens. The plugin wraps two
 * methods of the editor: each asks its helper first and falls back to the earlier method when the
 * helper has done nothing.
 */
import type { EditorControl, EditorPlugin } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { ToolbarSelect } from "korvessa-ui/components/shared/editors/meta/editor/toolbar-select";
import { TOKEN_TYPES } from "korvessa-utilities/constants/tokens";
import { useSlate } from "korvessa-vendor/slate-react";
import { deleteToken, getToken, insertToken, transformTokens, updateToken } from "./helpers";
import { TOKEN, TOKEN_BRACKETS } from "./tokens";

const tokenPlugin: EditorPlugin = {
  type: TOKEN,
  extend(editor) {
    // The earlier methods are kept before they are replaced, as the new ones call them.
    const { deleteBackward, normalizeNode } = editor;
    editor.normalizeNode = (entry, options) => {
      // After a change the entry no longer describes the document, so the earlier normalizer is
      // left out; Slate comes back to the changed nodes.
      if (!transformTokens(editor, entry)) normalizeNode(entry, options);
    };
    editor.deleteBackward = (unit) => {
      if (!deleteToken(editor)) deleteBackward(unit);
    };
  },
};

const PLACEHOLDER = `${TOKEN_BRACKETS.LEFT}token${TOKEN_BRACKETS.RIGHT}`;

/** The texts and components that the system fills in. */
export const tokenControls = ({ allowPlain = true, allowComponent = true } = {}): EditorControl => {
  // The flags decide what the picker offers. The plugin is the same either way, so a typed token
  // of a kind not offered is still recognized.
  const kinds = [
    ...(allowPlain ? [TOKEN_TYPES.PLAIN] : []),
    ...(allowComponent ? [TOKEN_TYPES.COMPONENT] : []),
  ];
  const tokenPickerOptions = kinds.map(({ name, text, types }) => ({
    key: name,
    title: text,
    children: types.map((token) => ({ key: token.name, text: token.name, value: token.name })),
  }));
  // Each call of tokenControls makes a new component type, which React would mount anew, so call
  // it outside of rendering.
  const TokenPicker = () => {
    // With a token at the selection a choice changes that one; otherwise it inserts a new one.
    const token = getToken(useSlate());
    return (
      <ToolbarSelect
        className="token-picker"
        aria-label="Token"
        placeholder={PLACEHOLDER}
        showSearch
        options={tokenPickerOptions}
        value={token?.[0].subtype ?? null}
        isActive={token !== undefined}
        onChoose={(editor, name) => (token ? updateToken(editor, token[1], name) : insertToken(editor, name))}
      />
    );
  };
  return { plugin: tokenPlugin, Control: TokenPicker };
};
