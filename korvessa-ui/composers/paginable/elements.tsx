import { type Direction, DIRECTION_TYPES } from "korvessa-ui/composers/paginable/constants";
import {
  type ElementName,
  type ElementRefs,
  type PaginableRef,
  ROOT,
} from "korvessa-ui/composers/paginable/element-refs";
import { createLoaderComponentName } from "korvessa-ui/composers/paginable/names";
import { nextSkip } from "korvessa-ui/composers/paginable/paging";
import type { Paging } from "korvessa-ui/composers/paginable/paging";
import { createContext, useContext, useMemo } from "korvessa-vendor/react";
import type { ComponentType, ReactNode } from "korvessa-vendor/react";

export type Identified = Readonly<{ _id: string }>;

/** What the list's elements learn with each drawing. */
export type Drawn = Readonly<{
  /** Of the whole list: every element gets them. */
  props: Readonly<Record<string, unknown>>;
  skip: number;
  limit: number;
  total: number;
  paging: Paging | undefined;
  /** By its id, the place of an item among those that are shown. */
  places: ReadonlyMap<string, number>;
}>;

type AnyView = ComponentType<Readonly<Record<string, unknown>>>;

/** What a loader's view gets beside its own properties. */
export type LoaderGiven = Readonly<{
  id: string;
  direction: Direction;
  name: string;
  loading?: boolean | undefined;
  /** Asks for the next page in this direction. */
  loadMore: () => void;
  paginableRef: PaginableRef;
}>;

type ElementProps<Props> = Partial<Props> &
  ElementName &
  Readonly<{
    /** What is drawn. It gets the list's own properties too, and a `paginableRef` for its element. */
    component: ComponentType<Props>;
    item?: Identified | undefined;
    /** Drawn before some of the items, so that the next page is asked for before the end is in view. */
    loaderComponent?: ComponentType<never> | undefined;
  }>;

type LoaderProps<Props> = Partial<Props> &
  ElementName &
  Readonly<{
    component: ComponentType<Props>;
    item?: Identified | undefined;
    /** Without items there is one page to be loaded, the first. */
    items?: readonly unknown[];
    loading?: boolean | undefined;
  }>;

export type ElementComponent = <Props>(props: ElementProps<Props>) => ReactNode;
export type LoaderComponent = <Props>(props: LoaderProps<Props>) => ReactNode;

type Around = Readonly<{
  refs: ElementRefs;
  /** How far from each end items carry a loader, in pages. */
  innerLoaders: readonly number[];
  loadMore: (direction: Direction, name: string) => void;
  getManager: () => object;
}>;

type Own = ElementName &
  Readonly<{ component: AnyView; item?: Identified; items?: readonly unknown[]; loaderComponent?: AnyView }>;

const NOTHING: Drawn = { props: {}, skip: 0, limit: 0, total: 0, paging: undefined, places: new Map() };

/** Makes the components of one list. They are drawn anew whenever the list is. */
export class ElementFactory {
  readonly #drawn = createContext(NOTHING);
  readonly Provider = this.#drawn.Provider;
  readonly #around: Around;
  readonly #loaders: Readonly<Record<Direction, ComponentType<Own>>>;

  constructor(around: Around) {
    this.#around = around;
    this.#loaders = {
      [DIRECTION_TYPES.TOP]: this.#makeLoader(DIRECTION_TYPES.TOP),
      [DIRECTION_TYPES.BOTTOM]: this.#makeLoader(DIRECTION_TYPES.BOTTOM),
    };
  }

  loader(direction: Direction): LoaderComponent;
  loader(direction: Direction): unknown {
    return this.#loaders[direction];
  }

  #makeLoader(direction: Direction): ComponentType<Own> {
    const { refs, loadMore, getManager } = this.#around;
    const type = `loader-${direction}`;
    const context = this.#drawn;
    const Loader = ({ component: View, name = ROOT, fallbackName, item, items = [item], ...rest }: Own) => {
      const { props, skip, limit, total, paging } = useContext(context);
      const paginableRef = useMemo(
        () => refs.dynamic(type, { name, fallbackName }, undefined),
        [name, fallbackName],
      );
      const next = paging && items.length > 0 ? nextSkip(paging, direction, limit) : 0;
      const isShown = (skip || limit) && (!paging || (next >= 0 && next < total));
      if (!isShown) return null;
      return (
        <View
          {...props}
          {...rest}
          id={`${type}-${name}`}
          direction={direction}
          name={name}
          fallbackName={fallbackName}
          loadMore={() => loadMore(direction, name)}
          paginableRef={paginableRef}
          PaginableManager={getManager()}
        />
      );
    };
    Loader.displayName = createLoaderComponentName(direction);
    return Loader;
  }

  element(type: string): ElementComponent;
  element(type: string): unknown {
    const { refs, innerLoaders, getManager } = this.#around;
    const { top: LoaderTop, bottom: LoaderBottom } = this.#loaders;
    const context = this.#drawn;
    const Element = ({ component: View, name, fallbackName, item, loaderComponent, ...rest }: Own) => {
      const { props, limit, places } = useContext(context);
      const itemId = item?._id;
      const paginableRef = useMemo(
        () => refs.dynamic(type, { name, fallbackName }, itemId),
        [name, fallbackName, itemId],
      );
      const place = itemId === undefined ? undefined : places.get(itemId);
      const isAt = (marks: readonly number[]) => place !== undefined && marks.includes(place);
      const distances = innerLoaders.map((part) => Math.floor(limit * part));
      const loader = loaderComponent && { component: loaderComponent, name: itemId, item };
      return (
        <>
          {loader && isAt(distances) && <LoaderTop {...loader} />}
          {loader && isAt(distances.map((distance) => places.size - distance)) && (
            <LoaderBottom {...loader} />
          )}
          <View
            {...props}
            {...rest}
            {...(item && { item })}
            name={name}
            fallbackName={fallbackName}
            paginableRef={paginableRef}
            PaginableManager={getManager()}
          />
        </>
      );
    };
    Element.displayName = `paginable(${type})`;
    return Element;
  }
}
