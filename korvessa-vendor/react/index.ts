/*
 * Passes on React's types and values under one path and adds a hook that remembers the value of
 * the render before. The hook keeps a cell in state: a render reads the cell first, and the effect
 * after it stores the new value for the next one.
 */
import { useEffect, useState } from "react";

export type {
  AnchorHTMLAttributes,
  AriaAttributes,
  ButtonHTMLAttributes,
  CSSProperties,
  ChangeEvent,
  ClipboardEvent,
  ComponentClass,
  ComponentProps,
  ComponentPropsWithRef,
  ComponentPropsWithoutRef,
  ComponentRef,
  ComponentType,
  Context,
  Dispatch,
  DragEvent,
  ElementType,
  ErrorInfo,
  FocusEvent,
  FormEvent,
  ForwardedRef,
  FunctionComponent,
  HTMLAttributes,
  InputHTMLAttributes,
  JSX,
  JSXElementConstructor,
  Key,
  KeyboardEvent,
  MouseEvent,
  PointerEvent,
  PropsWithChildren,
  ReactElement,
  ReactNode,
  ReactPortal,
  Ref,
  RefCallback,
  RefObject,
  SetStateAction,
  SyntheticEvent,
  TouchEvent,
  UIEvent,
  WheelEvent,
} from "react";
export {
  Activity,
  Children,
  Component,
  Fragment,
  Profiler,
  PureComponent,
  StrictMode,
  Suspense,
  cloneElement,
  createContext,
  createElement,
  createRef,
  default,
  forwardRef,
  isValidElement,
  lazy,
  memo,
  startTransition,
  use,
  useActionState,
  useCallback,
  useContext,
  useDebugValue,
  useDeferredValue,
  useEffect,
  useEffectEvent,
  useId,
  useImperativeHandle,
  useInsertionEffect,
  useLayoutEffect,
  useMemo,
  useOptimistic,
  useReducer,
  useRef,
  useState,
  useSyncExternalStore,
  useTransition,
  version,
} from "react";

/**
 * A holder that can change without causing a render. Its functions are arrow fields, so they keep
 * their instance when passed around alone.
 */
class Cell<Value> {
  #value: Value | undefined;

  readonly get = (): Value | undefined => this.#value;
  readonly set = (value: Value): void => {
    this.#value = value;
  };
}

/** The value that was given at the render before this one; nothing at the first. */
export function usePrevious<Value>(value: Value): Value | undefined {
  // The initializer makes one cell for the component's whole life; a cell made in each render
  // would forget the value.
  const [previous] = useState(() => new Cell<Value>());
  // There is no dependency list, so this runs after each committed render. Values 1, 2, 2 give
  // back undefined, 1, 2.
  useEffect(() => previous.set(value));
  return previous.get();
}
