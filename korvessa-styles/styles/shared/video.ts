import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

/** What keeps its proportions while its width changes. The view says them by the bottom padding. */
export const aspectRatio: Rule = {
  position: "relative",
  width: "100%",
  height: 0,
  overflow: "hidden",
  "& .aspect-ratio-inner-wrapper": {
    position: "absolute",
    inset: 0,
    "& > *": { width: "100%", height: "100%", border: "none" },
  },
};

/** The recordings of a meeting, and its live part, as cards among which members choose. */
export function videoPicker(context: StyleContext): Rule {
  const { fontSize, borderRadius, buttonBackgroundColor } = context.settings;
  const color = smartColor(context);
  return {
    "& .meeting-detail-video-picker": {
      display: "flex",
      flexWrap: "wrap",
      gap: 15,
      marginTop: 15,
      padding: context.isMobile ? "0 15px" : 0,
    },
    "& .video-card-content": {
      position: "relative",
      boxSizing: "border-box",
      display: "flex",
      flex: "1 1 240px",
      alignItems: "center",
      gap: 12,
      // Two fill their row; a single one is no banner.
      maxWidth: "max(380px, 50% - 7.5px)",
      padding: 12,
      border: `1px solid ${rgba(color, 0.15)}`,
      borderRadius,
      "&.m-live": { borderColor: buttonBackgroundColor },
      "&.m-disabled": { opacity: 0.6 },
      "&:not(.m-disabled):hover": { borderColor: color },
      // What plays now.
      "&:has(.m-selected)": { borderColor: color, backgroundColor: rgba(color, 0.06) },
    },
    "& .video-card-img-preview": { flex: "none", fontSize: 24, textAlign: "center" },
    "& .video-card-content-title-container": { minWidth: 0, overflowWrap: "anywhere" },
    "& .video-card-content-title": { fontSize: calc(`${fontSize} + 1`), fontWeight: "600" },
    "& .video-card-content a": {
      color: "var(--link)",
      cursor: "pointer",
      // The whole card can be pressed.
      "&::after": { content: '""', position: "absolute", inset: 0 },
      "&.m-disabled": { color: "inherit", pointerEvents: "none" },
    },
  };
}
