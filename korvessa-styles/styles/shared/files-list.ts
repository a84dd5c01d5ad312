/*
 * Builds the parts of a file list: the row, its icon and name, the players, the buttons and two
 * empty states. A caller may pass sheets it has already built; those missing are made from the
 * context. Settings and text colours come from parts, which is the context itself unless something
 * else is given, while the sheets made here still follow the context.
 */
import { clearfix } from "korvessa-styles/styles/mixins";
import kit from "korvessa-styles/styles/kit";
import button from "korvessa-styles/styles/shared/button";
import { emptyState } from "korvessa-styles/styles/shared/empty-state";
import type { Parts, SheetDefinition, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

/**
 * The sheets that can be handed in, so that a list inside another widget can use that widget's
 * buttons and empty state.
 */
type Sheets = { emptyState: SheetWith<"emptyState">; button: SheetWith<"button"> };

/** The parts of a list of files. */
export function filesListStyles(context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition {
  const { settings } = parts;
  // One rule serves download, trash and star alike, so a change to it reaches all three.
  const standardButton = (parts.button ?? button(context)).button;
  const color = smartColor(parts);
  // Used for the icon and headings of virtualEmpty alone; the part called heading sets no colour.
  const headingColor = smartColor(parts, "headingFontColor", {
    colorThemeSetting: settings.headingFontColor,
  });
  // A video keeps its shape through a height of 0 and a bottom padding of 56.25%, which counts
  // from the width: 640 wide gives 360 high. The frame inside must therefore be absolute to fill
  // it. On phones the label takes a full line because "> label" outranks "> *" and the actions may
  // wrap. The empty state is spread last, and its key has to match the name emptyState that views
  // use.
  return {
    listFile: {},
    heading: {
      ".files-list_group + .files-list_group > &": { marginTop: 30 },
      [`${kit.tabPane} &`]: { display: "none" },
    },
    itemFile: {
      display: "flex",
      flexWrap: "wrap",
      alignItems: "center",
      gap: 10,
      padding: 10,
      backgroundColor: settings.backgroundColor,
      borderBottom: `1px solid ${rgba(settings.fontColor, 0.15)}`,
      borderRadius: 3,
      textAlign: "start",
      [`${kit.tabPane} &`]: { margin: 5 },
      "& .g-audio-player": { margin: "10px 0" },
      "& .video-player": { maxWidth: 515 },
      // What can be done with a file stays together when there is no room for it beside the name.
      "& .files-list_actions": {
        display: "flex",
        flexWrap: "wrap",
        alignItems: "center",
        justifyContent: "flex-end",
        gap: 4,
        marginLeft: "auto",
      },
      "& .files-list_actions > *": { flex: "none" },
      "& .files-list_switch": { display: "flex", alignItems: "center", gap: 4 },
      // On phones the buttons stay in one row, and the switch stands above them.
      "@media (max-width: 480px)": { "& .files-list_actions > label": { flex: "1 0 100%" } },
    },
    dragHandle: {
      padding: 4,
      border: 0,
      background: "none",
      color: "inherit",
      cursor: "grab",
      opacity: 0.5,
      touchAction: "none",
    },
    videoFile: {
      display: "flex",
      flexDirection: "column",
      alignItems: "center",
      width: "100%",
      "& .wistia_embed": { height: "290px !important", minHeight: "155px !important" },
      "& .video-player-loader": { display: "none" },
      '& .video-player > div:not([class^="wistia_embed"]):not([class^="common"])': {
        ...clearfix(),
        position: "relative",
        width: "100%",
        height: 0,
        paddingBottom: "56.25%",
        "& iframe, & video": { position: "absolute", inset: 0, width: "100%", height: "100%" },
      },
    },
    audioFile: { width: "100%" },
    // The names of all files begin in one line, however wide the icon is.
    typeFile: { flex: "none", minWidth: "1.25em", color, fontSize: 20, textAlign: "center" },
    nameFile: {
      // Where there is no room for both, what can be done with the file goes below its name.
      flex: "1 1 140px",
      color,
      fontFamily: settings.fontFamily,
      fontSize: settings.fontSize,
      overflowWrap: "anywhere",
      "& a": { color: "inherit" },
      "& a:hover": { textDecoration: "underline" },
    },
    virtualEmpty: {
      display: "flex",
      flexDirection: "column",
      alignItems: "center",
      justifyContent: "center",
      height: 523,
      textAlign: "center",
      "& > *": { maxWidth: 320 },
      "& i": { color: headingColor, fontSize: 40 },
      "& h1, & h2, & h3, & h4, & h5, & h6": {
        color: headingColor,
        fontFamily: settings.headingFontFamily,
        fontSize: 18,
        fontWeight: "600",
      },
    },
    downloadFile: { extend: standardButton },
    trashFile: { extend: standardButton },
    highlightStar: { extend: standardButton },
    ...(parts.emptyState ?? emptyState(context)),
  };
}
