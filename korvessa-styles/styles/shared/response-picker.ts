/*
 * Styles the whole label field as one part, with the input, the list of labels, the dropdown and
 * the choice of colours nested in it. The text colour is worked out once, and the lines and the
 * mark of the chosen colour derive from it. The list is styled for use on its own and gets higher
 * rows inside the dropdown.
 */
import { buttonReset } from "korvessa-styles/styles/mixins";
import standardButton from "korvessa-styles/styles/shared/button";
import { defaultInput } from "korvessa-styles/styles/shared/forms";
import type { SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { backgroundUnder, smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

/** The field in which labels are chosen, added and coloured. */
export function responsePicker(context: StyleContext): SheetWith<"advancedResponsePicker"> {
  // The active colour may be missing; a focused row is then tinted with the text colour.
  const { borderRadius, activeBackgroundColor } = context.settings;
  const color = smartColor(context);
  // Shared by the dropdown's frame and the line above its controls, so that both look the same.
  const line = `1px solid ${rgba(color, 0.25)}`;
  // The wrapper carries the look of an input, so the real input inside loses its border, ground
  // and outline; otherwise a box would stand within a box. An arrow about 10 px wide, 12 px from
  // the edge, ends at 22 px, and the padding of 32 px keeps the text clear of it. The dropdown
  // lies over what follows and therefore needs a ground of its own. In a row the pill keeps its 14
  // px while the text may shrink and break.
  return {
    advancedResponsePicker: {
      position: "relative",
      textAlign: "left",
      "& .arp_label": { display: "block", marginBottom: 5, fontWeight: "600" },
      "& .arp_input-wrap": {
        extend: defaultInput(context),
        position: "relative",
        "&.m-show-arrow": { paddingRight: 32 },
      },
      "& .arp_input-wrap-arrow": { position: "absolute", top: 14, right: 12, fontSize: 10 },
      "& .arp_input": {
        width: "100%",
        background: "none",
        border: "none",
        outline: "none",
        color,
        font: "inherit",
      },
      "& .arp_label-list": { margin: 0, padding: 0, listStyle: "none" },
      "& .arp_label-list li": {
        boxSizing: "border-box",
        display: "flex",
        alignItems: "center",
        gap: 8,
        minHeight: 28,
        cursor: "pointer",
        "&.m-focused": { backgroundColor: rgba(activeBackgroundColor ?? color, 0.12) },
      },
      "& .arp_label-list-pill": { flex: "none", width: 14, height: 14, borderRadius: "50%" },
      "& .arp_label-list-text": { flex: "1 1", minWidth: 0, overflowWrap: "anywhere" },
      "& .arp_label-list-order-ctrl .m-disabled": { opacity: 0.3 },
      "& .arp_dropdown": {
        position: "absolute",
        top: "100%",
        right: 0,
        left: 0,
        zIndex: 100,
        padding: 10,
        backgroundColor: backgroundUnder(context),
        border: line,
        borderRadius,
        "& .arp_label-list li": { height: 40 },
      },
      "& .arp_dropdown-controls": { paddingTop: 10, borderTop: line },
      "& .arp_color-picker": { display: "flex", flexWrap: "wrap", alignItems: "center", gap: 6 },
      "& .arp_color-picker-item": {
        width: 22,
        height: 22,
        borderRadius: 3,
        cursor: "pointer",
        "&.m-selected": { outline: `2px solid ${color}` },
      },
      "& .arp_color-hue-picker": { flex: "1 1 120px" },
      "& .arp_color-picker-button": {
        ...buttonReset(),
        color,
        textDecoration: "underline",
        cursor: "pointer",
      },
      "& .arp_dropdown-submit": { extend: standardButton(context).button, marginTop: 10 },
    },
  };
}
