import { table } from "./table";

/** A font file that a community has uploaded. */
export type CustomFont = Readonly<{ name?: string; filename?: string }>;

export type FontGroup = Readonly<{ key: string; title: string; type: "group"; children: readonly string[] }>;

const SYSTEM_FONTS: FontGroup = table({
  key: "systemFonts",
  title: "System Fonts",
  type: "group",
  children: [
    "Arial",
    "Arial Black",
    "Courier New",
    "Georgia",
    "Impact",
    "Lucida Console",
    "Lucida Grande",
    "Palatino",
    "Times New Roman",
    "Trebuchet MS",
    "Verdana",
  ],
});

const MISC_FONTS: FontGroup = table({
  key: "miscFonts",
  title: "Misc Fonts",
  type: "group",
  children: [
    "BreeSerif",
    "Montserrat",
    "OpenSans",
    "Oswald",
    "PlayfairDisplay",
    "Roboto",
    "RobotoSlab",
    "Titillium",
  ],
});

const familyOf = ({ name, filename = "" }: CustomFont): string => `'${name || filename.split(".")[0]}'`;

/** The font picker's choices. The group of custom fonts stands first, and only when a list of them is given. */
export function STYLE_SETTING_FONTS_OPTIONS(
  customFonts?: readonly CustomFont[] | null,
): readonly FontGroup[] {
  if (!customFonts) return [SYSTEM_FONTS, MISC_FONTS];
  const children = customFonts.map(familyOf);
  return [{ key: "customFonts", title: "Custom Fonts", type: "group", children }, SYSTEM_FONTS, MISC_FONTS];
}
