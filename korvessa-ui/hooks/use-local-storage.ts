import { useCallback, useState } from "korvessa-vendor/react";
import type { Dispatch, SetStateAction } from "korvessa-vendor/react";

const isUpdate = <Value>(action: SetStateAction<Value>): action is (value: Value) => Value =>
  typeof action === "function";

/** A browser may forbid its storage, and anybody can write there: the page goes on with its own value. */
function read<Value>(key: string, initial: Value): Value;
function read(key: string, initial: unknown): unknown {
  try {
    const stored = localStorage.getItem(key);
    return stored === null ? initial : JSON.parse(stored);
  } catch {
    return initial;
  }
}

class Stored<Value> {
  #value: Value;

  constructor(
    readonly key: string,
    initial: Value,
  ) {
    this.#value = read(key, initial);
  }

  get(): Value {
    return this.#value;
  }

  /** Kept at once: the component may go before it is drawn again. */
  update(action: SetStateAction<Value>): Value {
    this.#value = isUpdate(action) ? action(this.#value) : action;
    try {
      localStorage.setItem(this.key, JSON.stringify(this.#value));
    } catch {
      // Without storage the value lasts as long as the component.
    }
    return this.#value;
  }
}

/** A component's state that the browser remembers under a key. */
export function useLocalStorage<Value>(
  key: string,
  initial: Value,
): readonly [Value, Dispatch<SetStateAction<Value>>] {
  const [stored] = useState(() => new Stored(key, initial));
  const [value, setValue] = useState(() => stored.get());
  const update = useCallback(
    (action: SetStateAction<Value>) => {
      const next = stored.update(action);
      setValue(() => next);
    },
    [stored],
  );
  return [value, update];
}
