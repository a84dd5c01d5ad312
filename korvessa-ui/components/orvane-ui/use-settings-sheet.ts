import type { SheetDefinition } from "korvessa-styles/sheets/definition";
import { getCssStyles } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import type { Css } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import type { StyleValues } from "korvessa-utilities/common/styles";
import { md5 } from "korvessa-vendor/js-md5";
import { pick } from "korvessa-vendor/lodash";

export type SettingsSheet = Readonly<{
  name: string;
  /** What the sheet reads. Controls that agree in these share it. */
  reads: readonly string[];
  styles: (settings: StyleValues) => SheetDefinition;
}>;

/** The sheet of a control that looks as its settings say. */
export function useSettingsSheet({ name, reads, styles }: SettingsSheet, settings: StyleValues): Css {
  const read = pick(settings, reads);
  return getCssStyles({
    jssStyles: () => styles(read),
    stylesId: `${name}-${md5(JSON.stringify(read))}`,
    stylesVersion: 1,
    scope: name,
  });
}
