import regular from "@fortawesome/fontawesome-free/webfonts/fa-regular-400.woff2?url";
import solid from "@fortawesome/fontawesome-free/webfonts/fa-solid-900.woff2?url";

/** Where pages find the fonts of the icons: the build names them by their content. */
export const ICON_FONTS: readonly string[] = [regular, solid];
