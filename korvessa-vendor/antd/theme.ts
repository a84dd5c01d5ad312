import { DesignTokenContext, defaultConfig } from "antd/es/theme/context.js";
import type { DesignTokenProviderProps } from "antd/es/theme/context.js";

// Says how the kit's components look, without loading them.

export { DesignTokenContext };

export type KitTheme = DesignTokenProviderProps;

/** The kit's own look. */
export const PLAIN_THEME: KitTheme = defaultConfig;

export type KitLook = Readonly<{
  isDark: boolean;
  ground: string;
  /** The ground of dialogs, menus and notices. */
  raised: string;
  /** The ground of what is filled in, the line around it, and the text that is no answer yet. */
  field: string;
  line: string;
  /** A line between things. */
  rule: string;
  placeholder: string;
  ink: string;
  accent: string;
  onAccent: string;
  link: string;
  danger: string;
  font: string;
  /** In pixels, as those below are. */
  fontSize: number;
  radius: number;
  /** Of the large controls, of which forms are made. */
  controlHeight: number;
}>;

type Dresser = Readonly<{
  themeOf: (look: KitLook) => KitTheme;
  /** Notices and messages are no part of the page's tree. */
  dressNotices: (look: KitLook) => void;
}>;

let dresser: Dresser | undefined;
const listeners = new Set<() => void>();

/** The kit brings it with its first component. */
export function provideDresser(given: Dresser): void {
  dresser = given;
  for (const tell of listeners) tell();
}

export const findDresser = (): Dresser | undefined => dresser;

export function onDresser(tell: () => void): () => void {
  listeners.add(tell);
  return () => void listeners.delete(tell);
}
