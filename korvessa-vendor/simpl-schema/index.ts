/*
 * Passes on the schema library, both by name and as the default, together with types read off the
 * signatures of its class, so that they follow the library's own declarations. The patterns below
 * also stand in patterns.ts; a change to one copy does not reach the other.
 */
import SimpleSchema from "simpl-schema";

export { ValidationContext, schemaDefinitionOptions, toJsonSchema } from "simpl-schema";

/**
 * The constructor's first argument, without undefined or null.
 */
export type SchemaDefinition = NonNullable<ConstructorParameters<typeof SimpleSchema>[0]>;
export type FieldDefinition = Extract<SchemaDefinition[string], { autoValue?: unknown }>;
export type SchemaOptions = NonNullable<ConstructorParameters<typeof SimpleSchema>[1]>;
export type CleanOptions = NonNullable<SchemaOptions["clean"]>;
export type ValidationOptions = NonNullable<Parameters<SimpleSchema["validate"]>[1]>;
export type ValidationError = Parameters<SimpleSchema["messageForError"]>[0];
/**
 * The library lists its functions as entries; this is the function within one entry.
 */
export type AutoValueFunction = ReturnType<SimpleSchema["autoValueFunctions"]>[number]["func"];
/**
 * The context arrives as "this", so a function that needs it cannot be an arrow function.
 */
export type AutoValueContext = ThisParameterType<AutoValueFunction>;
export type ValidatorFunction = Parameters<SimpleSchema["addValidator"]>[0];
export type ValidatorContext = ThisParameterType<ValidatorFunction>;
export type DocValidatorFunction = Parameters<SimpleSchema["addDocValidator"]>[0];

/** The patterns that schemas share. Each answers in linear time, also for texts made to slow it down. */
export const RegEx = {
  /** A document's id. */
  Id: /^[23456789ABCDEFGHJKLMNPQRSTWXYZabcdefghijkmnopqrstuvwxyz]{17}$/,
  Email:
    /^[\w.!#$%&'*+/=?^`{|}~-]+@[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?(?:\.[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?)+$/i,
  /** A web address with its scheme. */
  Url: /^(?:https?|ftp):\/\/(?:[^\s:@/]+(?::[^\s@/]*)?@)?(?:localhost|[\p{L}\p{N}_-]+(?:\.[\p{L}\p{N}_-]+)+)\.?(?::\d{2,5})?(?:[/?#]\S*)?$/iu,
} as const;

export { SimpleSchema };
export default SimpleSchema;
