/** The entries of a list that is written as one text, parted by commas. */
export const listOf = (text: string): readonly string[] => text.split(",").map((entry) => entry.trim());
