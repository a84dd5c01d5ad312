import type { COMPONENT_TYPES_VALUES, Direction } from "korvessa-ui/composers/paginable/constants";
import type { ElementName, ElementRef } from "korvessa-ui/composers/paginable/element-refs";
import type { ElementComponent, Identified, LoaderComponent } from "korvessa-ui/composers/paginable/elements";
import type { Pascal } from "korvessa-ui/composers/paginable/names";

/** The place of a list to which its reader can come back. */
export type ScrollRecord = Readonly<{
  filterId: string;
  /** The page that holds the item. */
  skip: number | undefined;
  itemId: string | undefined;
  /** How far the list was scrolled beyond the element's beginning, in pixels. */
  itemOffset: number;
  /** The element that was measured. */
  name: string;
  type: string;
}>;

/** What is to be kept; for what is left out the first item in view counts. */
export type KeptPlace = Readonly<{
  item?: Identified | undefined;
  itemId?: string | undefined;
  skip?: number | undefined;
  name?: string | undefined;
  type?: string | undefined;
}>;

type CustomState = Readonly<Record<string, unknown>>;

type BuildRef = (
  element: ElementName & Readonly<{ ref?: ElementRef }>,
  options?: Readonly<{ force?: boolean }>,
) => ElementRef;

/** What every list can do. */
export type CommonManager = Readonly<{
  getRef: (element: ElementName & Readonly<{ type: string }>) => ElementRef | undefined;
  getRefs: () => Readonly<Record<string, Readonly<Record<string, ElementRef>>>>;
  /** All items that are loaded, those that are not shown included. */
  getItems: () => readonly Identified[];
  /** State that the list's behaviours share with the view, which gets it as properties. */
  getCustomState: () => CustomState;
  setCustomState: (state: CustomState) => void;
  /** Answer whether the list is there; else they do it as soon as it is. */
  scrollFromTopList: (pixels: number) => boolean;
  scrollFromBottomList: (pixels: number) => boolean;
  serializeScroll: (place?: KeptPlace, ...more: readonly unknown[]) => void;
}>;

type BuiltInType = (typeof COMPONENT_TYPES_VALUES)[number];

type ArgumentOf<Own> = Own extends (manager: never, argument: infer Argument, props: never) => unknown
  ? Argument
  : never;

/** With this a view draws its list, and others move it. */
export type Manager<Custom extends string = never, Own extends object = object> = CommonManager &
  Readonly<
    { [Type in Exclude<BuiltInType, `loader-${Direction}`> | Custom as Pascal<Type>]: ElementComponent } & {
      [Way in Direction as `Loader${Pascal<Way>}`]: LoaderComponent;
    } & { [Type in BuiltInType | Custom as `build${Pascal<Type>}Ref`]: BuildRef } & {
      [Type in BuiltInType | Custom as `get${Pascal<Type>}Ref`]: (
        element?: ElementName,
      ) => ElementRef | undefined;
    } & {
      [Type in BuiltInType | Custom as `scrollTo${Pascal<Type>}`]: (element?: ElementName) => boolean;
    } & {
      [Name in keyof Own]: (argument?: ArgumentOf<Own[Name]>) => void;
    }
  >;
