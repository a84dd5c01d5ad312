/*
 * Dresses the component kit's popover from its root element, reaching arrow, box and content
 * through the kit's selectors. The box carries ground, border and shadow, the content carries size
 * and padding, and both follow the dropdown settings. The font and colour are worked out once and
 * shared by the content and its links.
 */
import kit from "korvessa-styles/styles/kit";
import { fontFor } from "korvessa-styles/styles/building-blocks";
import type { SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import variables from "korvessa-styles/styles/variables";
import { rgba } from "korvessa-vendor/polished";

/** The component kit's popovers, from their root element on. */
function popover(context: StyleContext): SheetWith<"popover"> {
  const { settings, theme } = context;
  const { dropdownBackgroundColor, dropdownBorderColor, dropdownColor } = settings;
  // The colour is asked for against the dropdown's own ground, not the page's. Links repeat this
  // object because an anchor does not take over its parent's colour by itself.
  const text = {
    ...fontFor("dropdown", settings),
    color: smartColor(context, "dropdownColor", {
      baseColor: dropdownBackgroundColor,
      colorThemeSetting: dropdownColor,
    }),
  };
  // Without a border colour, width and style are left out as well, or a border in the text's
  // colour could appear. The smallest width wins over the setting: 120px still gives 160 px,
  // padding included.
  return {
    popover: {
      [`& ${kit.popoverArrow}:before`]: { background: dropdownBackgroundColor },
      [`& ${kit.popoverBox}`]: {
        padding: 0,
        backgroundColor: dropdownBackgroundColor,
        borderRadius: settings.dropdownBorderRadius,
        ...(dropdownBorderColor && {
          borderWidth: settings.dropdownBorderWidth,
          borderStyle: settings.dropdownBorderStyle,
          borderColor: dropdownBorderColor,
        }),
        boxShadow: `0 1px 6px 0 ${rgba(theme.colors.black, 0.2)}`,
        // On a dark page no shadow is seen.
        outline: "1px solid var(--line)",
      },
      [`& ${kit.popoverContent}`]: {
        ...text,
        boxSizing: "border-box",
        minWidth: 160,
        height: settings.dropdownHeight,
        width: settings.dropdownWidth,
        paddingTop: settings.dropdownPaddingTop,
        paddingRight: settings.dropdownPaddingRight,
        paddingBottom: settings.dropdownPaddingBottom,
        paddingLeft: settings.dropdownPaddingLeft,
        textAlign: "left",
      },
      "& .popover-item .popover-link": {
        ...text,
        display: "block",
        borderRadius: variables.borderRadius,
        transition: variables.inputTransition,
        "&:hover, &:focus, &.active": { textDecoration: "underline" },
      },
    },
  };
}

export default popover;
