import { camelCase, upperFirst } from "korvessa-vendor/lodash";

/** "time-heading" → "TimeHeading". */
export type Pascal<Type extends string> = Type extends `${infer Word}-${infer Rest}`
  ? `${Capitalize<Word>}${Pascal<Rest>}`
  : Capitalize<Type>;

const pascal = (type: string): string => upperFirst(camelCase(type));

// How the manager's members are called, by the type of component or the direction.
export const createComponentName = pascal;
export const createRefBuilderName = (type: string): string => `build${pascal(type)}Ref`;
export const createRefGetterName = (type: string): string => `get${pascal(type)}Ref`;
export const createScrollToName = (type: string): string => `scrollTo${pascal(type)}`;
export const createLoaderComponentName = (direction: string): string => `Loader${pascal(direction)}`;
