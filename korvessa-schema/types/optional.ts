/*
 * Holds shared field definitions that schemas place under names of their own.
 */
import { Id } from "korvessa-platform/schema/schema";

/** The plain fields that a document may lack. */

export const text = { type: String, optional: true } as const;
export const flag = { type: Boolean, optional: true } as const;
export const number = { type: Number, optional: true } as const;
export const date = { type: Date, optional: true } as const;
export const id = { ...Id, optional: true } as const;
/**
 * The items need a definition of their own, under `name.$` in the schema that uses it.
 */
export const list = { type: Array, optional: true } as const;
