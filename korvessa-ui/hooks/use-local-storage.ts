import { useCallback, useState } from "korvessa-vendor/react";
import type { Dispatch, SetStateAction } from "korvessa-vendor/react";

const isUpdate = <Value>(action: SetStateAction<Value>): action is (value: Value) => Value =>
  typeof action === "function";

function read<Value>(key: string, initial: Value): Value;
function read(key: string, initial: unknown): unknown {
  try {
    const stored = localStorage.getItem(key);
    return stored === null ? initial : JSON.parse(stored);
  } catch {
    // A browser may forbid its storage, and anybody can write there: the page goes on with its own value.
    return initial;
  }
}

/** A component's state that the browser remembers under a key. */
export function useLocalStorage<Value>(
  key: string,
  initial: Value,
): readonly [Value, Dispatch<SetStateAction<Value>>] {
  const [value, setValue] = useState(() => read(key, initial));
  const store = useCallback(
    (action: SetStateAction<Value>) =>
      setValue((present) => {
        const next = isUpdate(action) ? action(present) : action;
        try {
          localStorage.setItem(key, JSON.stringify(next));
        } catch {
          // Without storage the value lasts as long as the page.
        }
        return next;
      }),
    [key],
  );
  return [value, store];
}

export default useLocalStorage;
