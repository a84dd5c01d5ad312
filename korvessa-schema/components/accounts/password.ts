/** A password as somebody types it. Blanks at its ends belong to it. */
export const password = { type: String, min: 6, trim: false } as const;
