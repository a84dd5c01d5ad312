/*
 * Defines the looks of the picker as one class, with the parts nested below it by their arp_
 * names, so the rules reach only what lies inside its root. Rows share one item class: inside a ul
 * they become bordered pills, inside the dropdown they become plain rows 40px high. The block for
 * coarse pointers adds no specificity, so it has to stay after the base rules that it overrides.
 * The dropdown and the status text are positioned absolutely and take no room in the layout. Most
 * colours are custom properties that have to be set outside this sheet.
 */
import type { SheetDefinition } from "korvessa-styles/sheets/definition";
import variables from "korvessa-styles/styles/variables";

/**
 * Used for the ring around the selected colour. The first shadow lies on top, so white shows from
 * 0 to 2px and black from 2 to 4px: a swatch of 24px looks 32px wide. The shadow takes no space,
 * and its 4px stay within the bar's gap of 6px. With both colours, one stands out on light and on
 * dark ground.
 */
const { white, black } = variables.colors;
/**
 * Its width counts in the field's height: an input of 28px, padding of 5px above and below and two
 * borders of 1px make the minimum of 40px. For coarse pointers the padding is 7px, which makes
 * 44px, and the arrow moves down by half the difference, from 14 to 16px. A thicker line would
 * shift these sums.
 */
const line = "1px solid var(--line-strong)";
/**
 * Background and text colour go together, so that neither is changed without the other and the
 * text stays readable. Both the dropdown and the hex input spread it. The hex input's selector
 * names its class twice, which raises its specificity above that of a rule naming it once under
 * the same root.
 */
const raised = { backgroundColor: "var(--raised)", color: "var(--ink)" } as const;

/** The field is filled as other inputs are; the list lies over the page. */
export const pickerStyles: SheetDefinition = {
  advancedResponsePicker: {
    position: "relative",
    "&.disabled": { opacity: 0.6 },
    "&.hide": { display: "none" },
    "& .arp_label": { display: "block", marginBottom: 5, fontWeight: "600" },
    "& .arp_input-wrap": {
      position: "relative",
      boxSizing: "border-box",
      minHeight: 40,
      padding: 5,
      border: line,
      borderRadius: "var(--radius)",
      backgroundColor: "var(--field)",
      color: "var(--ink)",
      cursor: "text",
      "&.m-show-arrow": { paddingRight: 30 },
      "&:focus-within": { borderColor: "currentColor" },
    },
    "& .arp_input-wrap-arrow": {
      position: "absolute",
      top: 14,
      right: 11,
      color: "var(--quiet)",
      fontSize: 12,
      cursor: "pointer",
    },
    "& .arp_input": {
      boxSizing: "border-box",
      width: "100%",
      height: 28,
      padding: "0 5px",
      border: 0,
      background: "none",
      color: "inherit",
      font: "inherit",
      outline: "none",
      "&::placeholder": { color: "inherit", opacity: 0.78 },
    },
    "& .arp_label-list": { margin: 0, padding: 0, listStyle: "none" },
    "& ul.arp_label-list": { display: "flex", flexWrap: "wrap", gap: 5 },
    "& .arp_label-list-item": {
      display: "flex",
      alignItems: "center",
      gap: 4,
      boxSizing: "border-box",
      maxWidth: "100%",
    },
    "& ul .arp_label-list-item": {
      padding: "0 4px 0 8px",
      border: line,
      borderRadius: 14,
      // A click on one changes it. Beside it there has to be room for a click that adds another.
      "&.m-large": { maxWidth: "calc(100% - 40px)", borderRadius: "var(--radius)", cursor: "pointer" },
    },
    "& .arp_label-list-pill": { flex: "none", width: 12, height: 12, borderRadius: "50%" },
    "& .arp_label-list-order-ctrl": { display: "flex", fontSize: 10 },
    // Whose hand is not steady meets them too.
    "& .arp_label-list-item [role=button]": { width: 24, lineHeight: "24px", textAlign: "center" },
    "& .m-disabled": { opacity: 0.3, pointerEvents: "none" },
    "& .arp_label-list-text": {
      flex: "auto",
      overflow: "hidden",
      textOverflow: "ellipsis",
      whiteSpace: "nowrap",
    },
    "& .arp_label-list-edit, & .arp_label-list-remove": { cursor: "pointer" },
    // As high as other inputs there. Phones zoom into one whose text is smaller.
    "@media (pointer: coarse)": {
      "& .arp_input-wrap": { padding: "7px 5px" },
      "& .arp_input-wrap-arrow": { top: 16 },
      "& .arp_input": { fontSize: 16 },
      // What changes a chosen option lies close together, and a finger is wide.
      "& ul .arp_label-list-item": { gap: 0, padding: "0 2px 0 8px" },
      "& .arp_label-list-pill": { marginRight: 6 },
      "& .arp_label-list-item [role=button]": { width: 32, lineHeight: "34px", textAlign: "center" },
    },
    "& .arp_dropdown": {
      position: "absolute",
      zIndex: 10,
      // Without a top it begins right below the input.
      left: 0,
      right: 0,
      marginTop: 4,
      border: "1px solid var(--line)",
      borderRadius: "var(--radius)",
      boxShadow: "var(--shadow)",
      ...raised,
    },
    "& .arp_dropdown .arp_label-list-item": {
      height: 40,
      padding: "0 12px",
      cursor: "pointer",
      "&.m-selected": { fontWeight: "600" },
      "&.m-focused": { backgroundColor: "var(--tint)" },
    },
    "& .arp_dropdown-controls": { padding: 12, borderTop: line },
    "& .arp_color-picker": {
      display: "flex",
      flexWrap: "wrap",
      alignItems: "center",
      gap: 6,
      marginBottom: 10,
    },
    "& .arp_color-picker-label": { flexBasis: "100%", fontWeight: "600" },
    "& .arp_color-picker-item": {
      width: 24,
      height: 24,
      padding: 0,
      borderRadius: "50%",
      cursor: "pointer",
      "&.m-selected": { boxShadow: `0 0 0 2px ${white}, 0 0 0 4px ${black}` },
    },
    "& .arp_color-hue-picker": { flex: "1 1 140px" },
    "& .arp_color-hex-input": { flex: "0 1 100px" },
    "& .hex_input.hex_input": {
      boxSizing: "border-box",
      width: "100%",
      minHeight: 30,
      padding: "2px 6px",
      border: line,
      ...raised,
      "&::placeholder": { color: "inherit" },
    },
    "& .arp_color-picker-button": { cursor: "pointer", textDecoration: "underline" },
    "& .arp_dropdown-submit": {
      width: "100%",
      padding: 8,
      border: 0,
      borderRadius: "var(--radius)",
      backgroundColor: "var(--accent)",
      color: "var(--on-accent)",
      font: "inherit",
      cursor: "pointer",
    },
    // For those who cannot see the list.
    "& .arp_status": {
      position: "absolute",
      width: 1,
      height: 1,
      overflow: "hidden",
      clipPath: "inset(50%)",
    },
  },
};
