/** Letters for the choices of a question, by position. */
export const ALPHABET = "abcdefghijklmnopqrstuvwxyz";
