/*
 * Passes on the schema library with types read off the signatures of its class, and takes the
 * shared patterns from patterns.ts. SimpleSchema is exported by name only, without a default.
 */
import SimpleSchema from "simpl-schema";

export { ValidationContext, schemaDefinitionOptions, toJsonSchema } from "simpl-schema";

export type SchemaDefinition = NonNullable<ConstructorParameters<typeof SimpleSchema>[0]>;
export type FieldDefinition = Extract<SchemaDefinition[string], { autoValue?: unknown }>;
export type SchemaOptions = NonNullable<ConstructorParameters<typeof SimpleSchema>[1]>;
/**
 * Cleaning options are one member of the schema options, so they are derived from those.
 */
export type CleanOptions = NonNullable<SchemaOptions["clean"]>;
export type ValidationOptions = NonNullable<Parameters<SimpleSchema["validate"]>[1]>;
/**
 * The shape of an error is taken from the method that turns one into its message.
 */
export type ValidationError = Parameters<SimpleSchema["messageForError"]>[0];
export type AutoValueFunction = ReturnType<SimpleSchema["autoValueFunctions"]>[number]["func"];
export type AutoValueContext = ThisParameterType<AutoValueFunction>;
export type ValidatorFunction = Parameters<SimpleSchema["addValidator"]>[0];
/**
 * What a validator sees as "this".
 */
export type ValidatorContext = ThisParameterType<ValidatorFunction>;
export type DocValidatorFunction = Parameters<SimpleSchema["addDocValidator"]>[0];

export { RegEx } from "korvessa-vendor/simpl-schema/patterns";
export { SimpleSchema };
