import { OfflineContext } from "korvessa-ui/contexts/offline";
import { adds } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { useContext, useState } from "korvessa-vendor/react";

/** The same for every drawing, so that nobody takes it for a new list. */
const NOTHING: readonly never[] = [];

type Listed<Prop extends string, Item> = Readonly<Partial<Record<Prop, readonly Item[]>>>;

/**
 * A list begins with the server's first answer. What the browser happens to have before, such as the reader's own
 * profile, would stand there alone, and keep its place in the middle of the others. Without a connection it is all there
 * is.
 */
export function whenFound<Item, const Prop extends string = "profiles">(
  propName?: Prop,
): Composer<Readonly<Record<Prop, readonly Item[]>>, Listed<Prop, Item>>;
export function whenFound(propName = "profiles"): unknown {
  return adds("whenFound", (props: Readonly<Record<string, unknown>>) => {
    const isLoading = props["isLoading"] === true;
    const isConnected = useContext(OfflineContext);
    const [isFound, setIsFound] = useState(!isLoading);
    if (!isLoading && !isFound) setIsFound(true);
    return { [propName]: isFound || !isLoading || !isConnected ? (props[propName] ?? NOTHING) : NOTHING };
  });
}
