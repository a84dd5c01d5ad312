/*
 * Names the kinds of record that a card can stand for.
 */
import { selfNamed } from "./table";

export const CARD_TYPES = selfNamed("NOTIFICATION", "MEETING", "PERSON", "ORGANIZATION");
