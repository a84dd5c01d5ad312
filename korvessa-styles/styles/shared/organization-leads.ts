/*
 * Styles the table of leads, the controls above it, the details of one lead and the overlay menu.
 * Each borrowed piece is taken from the caller's parts if it is there and is otherwise built from
 * the context, which also stands in for the parts when none are passed. The button is settled
 * first, because the rows and the download control both extend it.
 */
import standardButton from "korvessa-styles/styles/shared/button";
import { dataTableStyles, dataTableWrapperStyles } from "korvessa-styles/styles/shared/data-table";
import standardOverlayMenu from "korvessa-styles/styles/shared/modal-overlay-menu";
import { scanDetailsStyles } from "korvessa-styles/styles/shared/scan-details";
import type { Parts, Rule, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";

/**
 * The three work only together: the ellipsis needs hidden overflow and a text that stays on one
 * line.
 */
const cut: Rule = { overflow: "hidden", textOverflow: "ellipsis", whiteSpace: "nowrap" };

/**
 * With every column present once the shares add up to 72 per cent, besides the 48 px for the
 * actions, so they are proportions and not a full division of the width.
 */
const columns = (button: Rule): Rule => ({
  "& .photo": { width: "2%", paddingRight: 0 },
  "& .name": { width: "8%" },
  "& .company": { width: "10%" },
  "& .scanned-by": { width: "6%" },
  // Without a largest width a cell grows with its text, which then is never cut.
  "& .staffs-met, & .notes, & .messages": { ...cut, width: "8%", maxWidth: 0 },
  "& .visit-count, & .document-views-count, & .video-views-count, & .click-count": {
    width: "2%",
    textAlign: "center",
  },
  "& .created-at": { width: "12%", whiteSpace: "nowrap" },
  "& .context-menu": { width: "2%" },
  "& .is-empty": { width: "100%", textAlign: "center" },
  "& .actions": { width: 48 },
  "& .list_actions": { textAlign: "right", "& .button": { extend: button } },
});

type Sheets = {
  button: SheetWith<"button">;
  scanDetails: Rule;
  modalOverlayMenu: Rule;
  dataTable: Rule;
  dataTableWrapper: Rule;
};

/** The leads of an organisation in a table, and what is shown of one. */
export function organizationLeadsStyles(context: StyleContext, parts: Parts<Sheets> = context): Rule {
  const { fontSize } = parts.settings;
  // The standard button is built only if the parts have none; of the sheet just its one rule is
  // used.
  const { button } = parts.button ?? standardButton(context);
  // The last two pieces are spread in beside the table, so a key they share with a rule above
  // would replace it.
  return {
    "& .data-table-wrapper": { extend: parts.dataTableWrapper ?? dataTableWrapperStyles(context) },
    "& .data-table": {
      extend: parts.dataTable ?? dataTableStyles(context),
      "& th": { whiteSpace: "nowrap" },
      ...columns(button),
    },
    "& .leadsList_controls": {
      display: "flex",
      flexWrap: "wrap",
      alignItems: "center",
      gap: 15,
      marginBottom: 15,
      "& .searchBox": { flex: "0 1 240px" },
      "& .leadsList_download": { extend: button, flex: "none", fontSize },
      "& .app-help-text": { flex: "1 1 240px", fontSize },
    },
    "& .loading-wrapper": { marginTop: 10, borderRadius: 0 },
    ...(parts.scanDetails ?? scanDetailsStyles(context)),
    ...(parts.modalOverlayMenu ?? standardOverlayMenu(context)),
  };
}
