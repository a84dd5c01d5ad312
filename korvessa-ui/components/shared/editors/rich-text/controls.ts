/*
 * Puts together the named lists of controls that an editor can be opened with. RichText takes two
 * things from each entry: its Control, drawn in the toolbar in the order of the list, and its
 * plugin, which goes into the editor. Moving an entry therefore changes both the look of the
 * toolbar and which plugin is asked first about a key.
 */
import type { EditorControl } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { alignmentControls } from "korvessa-ui/components/shared/editors/meta/plugins/alignment/alignment";
import { blockquoteControls } from "korvessa-ui/components/shared/editors/meta/plugins/blockquote/blockquote";
import { fontControls } from "korvessa-ui/components/shared/editors/meta/plugins/font/font";
import { imageControls } from "korvessa-ui/components/shared/editors/meta/plugins/image/image";
import { indentControls } from "korvessa-ui/components/shared/editors/meta/plugins/indent/indent";
import { linkControls } from "korvessa-ui/components/shared/editors/meta/plugins/link/link";
import { listControls } from "korvessa-ui/components/shared/editors/meta/plugins/list/list";
import { markControls } from "korvessa-ui/components/shared/editors/meta/plugins/marks/marks";
import { paragraphControls } from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/paragraph";
import { tableControls } from "korvessa-ui/components/shared/editors/meta/plugins/table/table";
import { thematicChangeControls } from "korvessa-ui/components/shared/editors/meta/plugins/thematic-change/thematic-change";
import { tokenControls } from "korvessa-ui/components/shared/editors/meta/plugins/token/token";

/**
 * Three of the sets rest on this list, so a control added here appears in text, textWithoutImages
 * and mail, but not in table, which names its own.
 */
const TEXT = [
  paragraphControls,
  fontControls,
  markControls(),
  alignmentControls,
  listControls,
  indentControls,
  linkControls,
  blockquoteControls,
  thematicChangeControls,
] as const;

/** The toolbars of the system's forms. The order of the plugins is that in which they see a key. */
export const CONTROL_SETS = {
  /** Whatever a text on a page can have. */
  text: [...TEXT, imageControls],
  textWithoutImages: TEXT,
  /** What the system sends, with what it fills in. */
  mail: [...TEXT, imageControls, tokenControls()],
  table: [markControls(), fontControls, alignmentControls, listControls, linkControls, tableControls],
} as const satisfies Readonly<Record<string, readonly EditorControl[]>>;

/**
 * Follows the keys above, so a new set can be chosen by its name at once.
 */
export type ControlSet = keyof typeof CONTROL_SETS;
