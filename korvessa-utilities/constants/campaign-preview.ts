// The two forms in which a campaign is previewed.
export const PREVIEW_MODALITY_LONG_FORM = "long-form";
export const PREVIEW_MODALITY_SHORT_FORM = "short-form";
